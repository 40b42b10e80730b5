// The passcode that a locked meeting asks for: checked before the dialog closes.
#pragma once

#include <QtQml/qqmlregistration.h>
#include "ui/model/page_model.h"

namespace ui {

class PasscodeModel : public PageModel {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QString meetingId MEMBER meetingId_ FINAL)
  Q_PROPERTY(bool busy MEMBER busy_ NOTIFY changed FINAL)
  Q_PROPERTY(QString errorText READ errorText NOTIFY changed FINAL)

 public:
  QString errorText() const;
  Q_INVOKABLE void submit(const QString& passcode);

 Q_SIGNALS:
  void accepted(const QString& passcode);

 protected:
  void start() override {}

 private:
  enum class Problem { none, missing, incorrect, lockedOut };
  kit::Task<> check(QString passcode);

  QString meetingId_;
  bool busy_ = false;
  Problem problem_ = Problem::none;
};

}  // namespace ui
