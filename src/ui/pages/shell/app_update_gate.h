// Offers a newer version of the program, or insists on it when this one is no longer supported.
#pragma once

#include <QtQml/qqmlregistration.h>

#include "providers/app/app_update.h"
#include "ui/model/page_model.h"

namespace ui {

class AppUpdateGate : public PageModel {
  Q_OBJECT
  QML_ELEMENT

 protected:
  void start() override;

 private:
  // Not in the middle of a meeting.
  void offer();
  kit::Task<> maybeShow(providers::AppUpdateStatus status);

  bool showing_ = false;
  std::optional<QString> lastShownKey_;
};

// The open dialog's two answers.
class UpdateChoice : public PageModel {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QString version READ version NOTIFY changed)
  Q_PROPERTY(QString appName READ appName CONSTANT)

 public:
  bool isRequired() const { return status_.action == providers::AppUpdateAction::required; }
  QString version() const { return status_.latestVersion.value_or(QString()); }
  QString appName() const;

  Q_INVOKABLE void later();
  Q_INVOKABLE void update();

 Q_SIGNALS:
  void finished();
  void couldNotStart();

 protected:
  void start() override;

 private:
  providers::AppUpdateStatus status_;
};

}  // namespace ui
