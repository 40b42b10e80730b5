// What the pages around signing in have in common: the account's state.
#pragma once

#include "ui/model/page_model.h"

namespace ui {

class AccountPageModel : public PageModel {
  Q_OBJECT
  // The account is being looked up or signed in.
  Q_PROPERTY(bool accountBusy READ accountBusy NOTIFY changed FINAL)
  // A provider's sign-in runs beside the form.
  Q_PROPERTY(bool providerBusy READ providerBusy WRITE setProviderBusy NOTIFY changed FINAL)
  // What the service said to the last attempt that was made on this page.
  Q_PROPERTY(QString accountError READ accountError NOTIFY changed FINAL)

 public:
  bool accountBusy() const;
  QString accountError() const;
  bool providerBusy() const { return providerBusy_; }
  void setProviderBusy(bool busy);

 protected:
  void start() override;
  void lookAgain() override;
  // From here on the account's error is this page's, until there is none.
  void beginAttempt() { isMine_ = true; }

 private:
  bool isMine_ = false;
  bool providerBusy_ = false;
};

}  // namespace ui
