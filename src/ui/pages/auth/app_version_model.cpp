#include "app_version_model.h"

#include "providers/app/app_version_provider.h"

namespace ui {

void AppVersionModel::start() {
  follow(providers::appVersionProvider, [this](const auto& version) {
    version_ = version.data().value_or(QString());
    Q_EMIT changed();
  });
}

}  // namespace ui
