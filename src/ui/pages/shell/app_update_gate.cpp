#include "app_update_gate.h"

#include <algorithm>

#include "config/brand_config.h"
#include "providers/app/app_router.h"
#include "ui/widgets/modals.h"

using namespace Qt::StringLiterals;
using providers::AppUpdateAction;

namespace ui {
namespace {

const QString updateDialog = u"qrc:/qt-project.org/imports/Palvora/Pages/Shell/UpdateDialog.qml"_s;

// Also while its line is lost.
bool isMeetingOpen(const router::Router& router) {
  return std::ranges::any_of(router.pages(), [](const router::Page& page) {
    return page.match.route->name == u"meetingRoom";
  });
}

}  // namespace

void AppUpdateGate::start() {
  follow(providers::appUpdateStatusProvider, [this](const auto&) { offer(); });
  connect(container().read(providers::appRouterProvider).get(), &router::Router::changed, this,
          &AppUpdateGate::offer);
}

void AppUpdateGate::offer() {
  const auto status = container().read(providers::appUpdateStatusProvider);
  if (status.action != AppUpdateAction::none &&
      !isMeetingOpen(*container().read(providers::appRouterProvider)))
    kit::spawn(maybeShow(status), u"[update] offering it"_s);
}

kit::Task<> AppUpdateGate::maybeShow(providers::AppUpdateStatus status) {
  const QString key = status.dismissalKey();
  const bool required = status.action == AppUpdateAction::required;
  if (showing_ || (lastShownKey_ == key && !required)) co_return;
  const auto memory = container().read(providers::updatePromptMemoryProvider);
  if (!required && !key.isEmpty() && memory->isSilenced(key)) co_return;
  const auto open = life();
  showing_ = true;
  lastShownKey_ = key;
  const QVariantMap properties{{u"mandatory"_s, required}};
  co_await kit::arrival(
      Modals::instance().show(updateDialog, properties, !required, ModalOwner::Program));
  if (!open) co_return;
  showing_ = false;
  // The service may have decided otherwise while the dialog was open.
  if (container().read(providers::appUpdateStatusProvider) != status) offer();
}

QString UpdateChoice::appName() const { return config::BrandConfig::current().appName; }

void UpdateChoice::start() {
  // What is offered does not change under the reader's eyes.
  status_ = container().read(providers::appUpdateStatusProvider);
  Q_EMIT changed();
  // Whoever waited to be let in has no use for it over the meeting.
  const auto* const router = container().read(providers::appRouterProvider).get();
  connect(router, &router::Router::changed, this, [this, router] {
    if (isMeetingOpen(*router)) Q_EMIT finished();
  });
}

void UpdateChoice::later() {
  const QString key = status_.dismissalKey();
  if (!key.isEmpty()) container().read(providers::updatePromptMemoryProvider)->remember(key);
  Q_EMIT finished();
}

void UpdateChoice::update() {
  const auto open = container().read(providers::openAddressProvider);
  if (!open(status_.downloadUrl.value_or(QString())))
    Q_EMIT couldNotStart();
  else if (!isRequired())
    Q_EMIT finished();
}

}  // namespace ui
