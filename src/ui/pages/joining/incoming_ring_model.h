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
  bool isRinging() const { return ring_.has_value(); }
  QString initials() const;
  QString title() const;
  QString meeting() const;

  Q_INVOKABLE void accept();
  Q_INVOKABLE void decline();

 protected:
  void start() override;

 private:
  kit::Task<> answer();

  std::optional<providers::IncomingRing> ring_;
};

}  // namespace ui
