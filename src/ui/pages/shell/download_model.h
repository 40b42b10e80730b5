// The installers that the service offers, platform by platform.
#pragma once

#include <QtQml/qqmlregistration.h>

#include "ui/model/page_model.h"

namespace ui {

class DownloadModel : public PageModel {
  Q_OBJECT
  QML_ELEMENT
  // {key, icon, version, url}, in the order of the page.
  Q_PROPERTY(QVariantList platforms READ platforms NOTIFY changed)
  Q_PROPERTY(bool loading READ loading NOTIFY changed)
  Q_PROPERTY(bool failed READ failed NOTIFY changed)
  Q_PROPERTY(QString appName READ appName CONSTANT)

 public:
  QVariantList platforms() const { return platforms_; }
  bool loading() const { return loading_; }
  bool failed() const { return failed_; }
  QString appName() const;

  Q_INVOKABLE void download(const QString& address);

 protected:
  void start() override;

 private:
  QVariantList platforms_;
  bool loading_ = true;
  bool failed_ = false;
};

}  // namespace ui
