#include "download_model.h"

#include "config/brand_config.h"
#include "providers/app/app_update.h"
#include "providers/app/server_config_provider.h"

using namespace Qt::StringLiterals;

namespace ui {
namespace {

struct Platform {
  QString key;
  QString icon;
};
const Platform platforms[] = {{u"windows"_s, u"download/windows"_s},
                              {u"macos"_s, u"download/mac"_s},
                              {u"linux"_s, u"download/linux"_s},
                              {u"android"_s, u"download/android"_s},
                              {u"ios"_s, u"download/ios"_s}};

QVariantList offered(const providers::ServerConfig& config) {
  QVariantList list;
  for (const auto& [key, icon] : platforms) {
    const auto policy = config.updatePolicyFor(key);
    if (!policy || !policy->downloadUrl) continue;
    list += QVariantMap{{u"key"_s, key},
                        {u"icon"_s, icon},
                        {u"version"_s, policy->latestVersion.value_or(QString())},
                        {u"url"_s, *policy->downloadUrl}};
  }
  return list;
}

}  // namespace

QString DownloadModel::appName() const { return config::BrandConfig::current().appName; }

void DownloadModel::start() {
  follow(providers::serverConfigProvider, [this](const auto& config) {
    loading_ = config.isLoading() && !config.hasData();
    failed_ = config.data() && !config.data()->isKnown();
    platforms_ = config.data() ? offered(*config.data()) : QVariantList();
    Q_EMIT changed();
  });
}

void DownloadModel::download(const QString& address) {
  container().read(providers::openAddressProvider)(address);
}

}  // namespace ui
