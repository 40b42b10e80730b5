#include "host/application.h"

#include <QGuiApplication>
#include <QQmlEngine>

#include "core/network/api_client.h"
#include "core/utils/avatar_utils.h"
#include "host/messenger_provider.h"
#include "kit/log.h"
#include "platform/desktop/window_control.h"
#include "providers/app/link_intake.h"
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
    ui::provideContainer(*launch.window.engine(), container_);
    start(container_, launch.window, launch.arguments);
    messenger_.answer(deepLinkChannel,
                      [this](QString method, QVariant link) -> kit::Task<QVariant> {
                        if (method == u"onLink")
                          container_.read(providers::linkIntakeProvider)->handle(link.toString());
                        co_return QVariant();
                      });
    container_.read(services::localNotificationsProvider)->onTap =
        [this, &window = launch.window](const QString& payload, const QByteArray& token) {
          platform::bringToFront(window, token);
          services::openNotification(container_, payload);
        };
    kit::spawn(signalReady(container_, messenger_), u"[start] asking for links"_s);
  }
  ~PalvoraApplication() override {
    tracks_->findPublished = nullptr;
    messenger_.answer(deepLinkChannel, {});
    // Others go on reading that they are recorded until they are told that it has ended.
    container_.read(core::apiClientProvider)->finishChanges(std::chrono::seconds(2));
  }

 private:
  static void start(kit::Container& container, QQuickView& window, const QStringList& arguments) {
    QString failure;
    try {
      container.read(services::storageServiceProvider)->init();
    } catch (...) {
      failure = kit::currentErrorText();
    }
    if (!failure.isEmpty()) {
      kit::logError(u"[start] the settings cannot be opened: "_s + failure);
      window.setInitialProperties({{u"reason"_s, failure}});
      window.setSource(
          QUrl(u"qrc:/qt-project.org/imports/Palvora/Pages/Shell/StartFailedPage.qml"_s));
      return;
    }
    window.setSource(QUrl(u"qrc:/qt-project.org/imports/Palvora/Pages/Shell/AppFrame.qml"_s));
    if (const auto link = providers::LinkIntake::launchLink(arguments))
      container.read(providers::linkIntakeProvider)->handle(*link);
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
};

}  // namespace

std::unique_ptr<host::Application> host::startApplication(const Launch& launch) {
  return std::make_unique<PalvoraApplication>(launch);
}
