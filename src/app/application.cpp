#include "host/application.h"

#include <algorithm>

#include <QGuiApplication>
#include <QPointer>
#include <QQmlComponent>
#include <QQmlEngine>

#include "core/network/api_client.h"
#include "core/utils/avatar_utils.h"
#include "host/messenger_provider.h"
#include "kit/log.h"
#include "kit/state/basics.h"
#include "kit/tasks.h"
#include "media/late_goodbye.h"
#include "platform/desktop/end_request.h"
#include "platform/desktop/window_control.h"
#include "providers/app/app_router.h"
#include "providers/app/app_update.h"
#include "providers/app/link_intake.h"
#include "providers/room_view/room_view.h"
#include "services/media/background_effect_client.h"
#include "services/media/livekit_service.h"
#include "services/notifications/notifications.h"
#include "storage/storage_service.h"
#include "ui/model/page_model.h"
#include "ui/theme/app_colors.h"
#include "ui/widgets/avatars.h"

using namespace Qt::StringLiterals;

namespace {

const QString deepLinkChannel = u"velk_conference/deep_link"_s;
constexpr int readyAttempts = 10;

class PalvoraApplication final : public host::Application {
 public:
  explicit PalvoraApplication(const host::Launch& launch)
      : messenger_(launch.messenger), tracks_(launch.tracks) {
    container_.set(host::messengerProvider, &messenger_);
    container_.set(services::trackDirectoryProvider, tracks_);
    tracks_->findPublished = [this](const QString& sid) {
      return container_.read(services::liveKitServiceProvider)->track(sid);
    };
    ui::applyTheme(*qGuiApp);
    ui::Avatars::setAddressResolver(
        [](const QString& picture) { return core::resolveAvatarUrl(picture).value_or(QString()); });
    ui::provideContainer(launch.engine, container_);
    start(launch);
    messenger_.answer(deepLinkChannel,
                      [this](QString method, QVariant link) -> kit::Task<QVariant> {
                        if (method == u"onLink")
                          container_.read(providers::linkIntakeProvider)->handle(link.toString());
                        co_return QVariant();
                      });
    container_.read(services::localNotificationsProvider)->onTap = [this](const QString& payload,
                                                                          const QByteArray& token) {
      // First, since the small window becomes a full one by it: another window, to some desktops.
      container_.set(providers::pipModeProvider, false);
      services::openNotification(container_, payload);
      if (window_) platform::bringToFront(*window_, token);
    };
    kit::spawn(signalReady(container_, messenger_), u"[start] asking for links"_s);
  }
  ~PalvoraApplication() override {
    tracks_->findPublished = nullptr;
    messenger_.answer(deepLinkChannel, {});
    // The others would see for a while longer who does not say goodbye.
    sayGoodbye();
    // Others go on reading that they are recorded until they are told that it has ended.
    container_.read(core::apiClientProvider)->finishChanges();
  }

  void moveInto(QQuickView& window) override {
    window_ = &window;
    window.setContent(component_->url(), component_, content_);
  }

  // Whoever waits may still be let in, and is in a meeting then.
  bool isOutdated() const override {
    const auto isOfMeeting = [](const router::Page& page) {
      const QString& name = page.match.route->name;
      return name == u"meetingRoom" || name == u"waitingRoom";
    };
    return container_.read(providers::appUpdateStatusProvider).action ==
               providers::AppUpdateAction::required &&
           std::ranges::none_of(container_.read(providers::appRouterProvider)->pages(),
                                isOfMeeting);
  }

 private:
  void sayGoodbye() {
    const auto leave = [](auto rooms, auto clock) -> kit::Task<> {
      try {
        co_await kit::withTimeout(*clock, std::chrono::seconds(3), leaveForGood(rooms));
      } catch (const std::exception&) {
        kit::logWarning(u"[end] the meeting does not answer the goodbye"_s);
      }
    };
    platform::finish(leave(container_.read(services::liveKitServiceProvider),
                           container_.read(kit::clockProvider)));
  }

  static kit::Task<> leaveForGood(std::shared_ptr<services::LiveKitService> rooms) {
    co_await rooms->disconnect();
    co_await media::LateGoodbye::allSaid();
  }

  void start(const host::Launch& launch) {
    QString failure;
    try {
      container_.read(services::storageServiceProvider)->init();
    } catch (...) {
      failure = kit::currentErrorText();
    }
    if (!failure.isEmpty()) {
      kit::logError(u"[start] the settings cannot be opened: "_s + failure);
      make(launch, u"StartFailedPage"_s, {{u"reason"_s, failure}});
      return;
    }
    make(launch, u"AppFrame"_s, {});
    if (const auto link = providers::LinkIntake::launchLink(launch.arguments))
      container_.read(providers::linkIntakeProvider)->handle(*link);
  }

  void make(const host::Launch& launch, const QString& file, QVariantMap properties) {
    properties.insert(u"width"_s, launch.size.width());
    properties.insert(u"height"_s, launch.size.height());
    component_ = new QQmlComponent(
        &launch.engine,
        QUrl(u"qrc:/qt-project.org/imports/Palvora/Pages/Shell/%1.qml"_s.arg(file)));
    content_ = component_->createWithInitialProperties(properties);
  }

  static kit::Task<> signalReady(kit::Container& container, host::Messenger& messenger) {
    const auto clock = container.read(kit::clockProvider);
    for (int attempt = 0; attempt < readyAttempts; ++attempt) {
      try {
        co_await messenger.invoke(deepLinkChannel, u"fendraReady"_s);
        co_return;
      } catch (const std::exception&) {
      }
      co_await kit::sleep(*clock, std::chrono::milliseconds(200));
    }
  }

  host::Messenger& messenger_;
  const std::shared_ptr<media::TrackDirectory> tracks_;
  kit::Container container_;
  QPointer<QQuickView> window_;
  // The window's own from moveInto() on.
  QQmlComponent* component_ = nullptr;
  QObject* content_ = nullptr;
};

}  // namespace

std::unique_ptr<host::Application> host::startApplication(const Launch& launch) {
  return std::make_unique<PalvoraApplication>(launch);
}
