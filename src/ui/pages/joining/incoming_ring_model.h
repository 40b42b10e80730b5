// A call that rings now.
#pragma once

#include <QtQml/qqmlregistration.h>

#include "providers/app/ring_provider.h"
#include "ui/model/page_model.h"

namespace ui {

class IncomingRingModel : public PageModel {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(bool ringing READ isRinging NOTIFY changed FINAL)
  Q_PROPERTY(QString initials READ initials NOTIFY changed FINAL)
  Q_PROPERTY(QString title READ title NOTIFY changed FINAL)
  Q_PROPERTY(QString meeting READ meeting NOTIFY changed FINAL)

 public:
  // Not in sight while it is asked whether the user may be led away.
  bool isRinging() const { return ring_ && !asking_; }
  QString initials() const;
  QString title() const;
  QString meeting() const;

  Q_INVOKABLE void accept();
  Q_INVOKABLE void decline();

 protected:
  void start() override;

 private:
  kit::Task<> answer();
  void setAsking(bool asking);

  std::optional<providers::IncomingRing> ring_;
  bool asking_ = false;
};

}  // namespace ui
