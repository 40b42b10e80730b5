// When the service has ended the session: says why, signs out, leads to the sign-in page, and from
// there back to the meeting.
#pragma once

#include <QtQml/qqmlregistration.h>

#include "ui/model/page_model.h"

namespace ui {

class SessionRevokedGate : public PageModel {
  Q_OBJECT
  QML_ELEMENT

 protected:
  void start() override;

 private:
  kit::Task<> showSessionEndedDialog();
  bool showing_ = false;
};

}  // namespace ui
