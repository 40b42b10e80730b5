// What the pages around signing in have in common: the account's state.
#pragma once

#include "ui/model/page_model.h"

namespace ui {

class AccountPageModel : public PageModel {
  Q_OBJECT
  // The account is being looked up or signed in.
  Q_PROPERTY(bool accountBusy READ accountBusy NOTIFY changed FINAL)
  // What the service said to the last attempt.
  Q_PROPERTY(QString accountError READ accountError NOTIFY changed FINAL)

 public:
  bool accountBusy() const;
  QString accountError() const;

 protected:
  void start() override;
};

}  // namespace ui
