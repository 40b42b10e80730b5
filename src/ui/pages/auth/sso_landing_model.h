// Signs in with the ticket that an organisation's portal has put into the link.
#pragma once

#include <QtQml/qqmlregistration.h>

#include "kit/tasks.h"
#include "ui/model/page_model.h"

namespace ui {

class SsoLandingModel : public PageModel {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QString ticket MEMBER ticket_ FINAL)
  Q_PROPERTY(bool hasTicket READ hasTicket CONSTANT FINAL)
  Q_PROPERTY(bool failed READ failed NOTIFY changed FINAL)

 public:
  bool hasTicket() const { return !ticket_.isEmpty(); }
  bool failed() const;

 protected:
  void start() override;

 private:
  kit::Task<bool> mayReplace();
  kit::Task<> redeem();

  QString ticket_;
  kit::Completer<> known_;  // who is signed in
  bool redeemed_ = false;
};

}  // namespace ui
