// The wait while the desktop asks the user what to share.
#pragma once

#include <QtQml/qqmlregistration.h>

#include "media/media_client.h"
#include "ui/model/page_model.h"

namespace ui {

class DesktopChoiceModel : public PageModel {
  Q_OBJECT
  QML_ELEMENT
  // Why there is nothing to share; empty while the desktop asks.
  Q_PROPERTY(QString problem READ problem NOTIFY changed FINAL)

 public:
  ~DesktopChoiceModel() override;

  const QString& problem() const { return problem_; }
  Q_INVOKABLE void ask();

 Q_SIGNALS:
  // Invalid when the user chose nothing.
  void answered(const QVariant& answer);

 protected:
  void start() override { ask(); }

 private:
  kit::Task<> question();

  std::shared_ptr<media::ScreenChooser> open_;  // while it asks
  QString problem_;
};

}  // namespace ui
