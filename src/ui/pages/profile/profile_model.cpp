/*
 * Mirrors the signed-in user and the app version into members and emits changed() whenever either
 * provider reports. Logging out runs as a spawned task, so logout() returns before it is done.
 */
#include "ui/pages/profile/profile_model.h"

#include "config/brand_config.h"
#include "platform/file_hand_over.h"
#include "providers/account/auth_notifier.h"
#include "providers/app/app_version_provider.h"
#include "providers/app/sign_out.h"

using namespace Qt::StringLiterals;

namespace ui {

void ProfileModel::start() {
  follow(providers::authNotifierProvider, [this](const auto& account) {
    // While signing out, the last user stays on the screen that is about to go.
    if (!account.user()) return;
    user_ = account.user();
    Q_EMIT changed();
  });
  follow(providers::appVersionProvider, [this](const auto& version) {
    // Empty for as long as the provider has no version to give.
    version_ = version.data().value_or(QString());
    Q_EMIT changed();
  });
}

void ProfileModel::logout() {
  kit::spawn(providers::signOut(container()), u"[session] signing out"_s);
}

void ProfileModel::openPrivacyPolicy() const {
  platform::openWebAddress(config::BrandConfig::current().privacyPolicyUrl);
}

}  // namespace ui
