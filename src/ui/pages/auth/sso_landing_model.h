// Signs in with the ticket that an organisation's portal has put into the link.
#pragma once

#include <QtQml/qqmlregistration.h>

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
  void redeem();

  QString ticket_;
  bool redeemed_ = false;
};

}  // namespace ui
