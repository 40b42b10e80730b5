#include "app_frame_model.h"

#include <QClipboard>
#include <QGuiApplication>

#include "config/brand_config.h"
#include "core/session_flags.h"
#include "kit/state/today.h"
#include "kit/tasks.h"
#include "l10n/localization.h"
#include "platform/secrets_question.h"
#include "providers/account/auth_notifier.h"
#include "providers/account/profile_sync.h"
#include "providers/account/websocket_keep_alive.h"
#include "providers/app/app_router.h"
#include "providers/app/ring_provider.h"
#include "providers/choices/language.h"
#include "providers/recording/local_recording_controller.h"
#include "providers/room_view/room_view.h"
#include "providers/whiteboard/kept_drawings.h"
#include "services/realtime/address_monitor.h"
#include "ui/widgets/modals.h"
#include "ui/widgets/toasts.h"

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace ui {
namespace {

using End = services::LocalRecordingBackendNative::File::End;

// Nobody looks at a recording that runs, so this waits until it is read.
void tellItHasStopped(const services::LocalRecordingBackendNative::File& file) {
  const auto texts = l10n::texts();
  const QString reason = file.isDiskFull           ? texts.room_localRecordingDiskFull()
                         : file.end == End::failed ? texts.room_localRecordingBroken()
                                                   : texts.room_localRecordingConnectionLost();
  const QString rest = file.path.isEmpty() ? texts.room_localRecordingFailed()
                                           : texts.room_localRecordingSaved(file.path);
  showAppNotice(texts.room_localRecordingStopped(), reason + u'\n' + rest, ModalCause::Itself,
                ModalOwner::Program);
}

}  // namespace

AppFrameModel::~AppFrameModel() { container().set(providers::lossQuestionProvider, nullptr); }

QString AppFrameModel::appName() const { return config::BrandConfig::current().appName; }

void AppFrameModel::start() {
  follow(providers::localeProvider, [](const QString& language) {
    l10n::Localization::instance().setChosenLanguage(language);
  });
  systemLanguage_.emplace([](const QStringList& languages) {
    l10n::Localization::instance().setSystemLanguages(languages);
  });
  // Every time reads differently then.
  keep(container().subscribe(kit::todayProvider, [](const auto* before, const kit::Today& now) {
    if (before->zone != now.zone) Q_EMIT l10n::Localization::instance().changed();
  }));
  container().read(providers::profileSyncProvider);
  container().read(providers::webSocketKeepAliveProvider);
  // Dead lines keep people waiting on every page, and calls from reaching them.
  container().read(services::addressMonitorProvider);
  container().read(providers::ringProvider);
  container().read(providers::keptDrawingsProvider);
  container().set(providers::lossQuestionProvider,
                  std::make_shared<const std::function<kit::Task<bool>()>>(
                      [this] { return mayLoseText(Unsaved::thePage, ModalCause::Itself); }));
  // What is open was for whoever was here before. Whom the service has signed out is still here,
  // and takes his text along before the next one signs in.
  const auto personChanged = [this](const auto*, const QString& next) {
    hideAppToast();
    if (!next.isEmpty() || !container().read(core::sessionRevokedProvider))
      Q_EMIT Modals::instance().accountLeft();
  };
  keep(container().subscribe(providers::accountIdProvider, personChanged));
  keep(container().subscribe(providers::drawingLostProvider, [](const auto*, const auto&) {
    showAppToast(l10n::texts().room_whiteboardDrawingLost(), 8000);
  }));
  const auto recording = [this](const auto&) { tellOfRecording(); };
  follow(providers::endedLocalRecordingProvider, recording);
  follow(providers::pipModeProvider, recording);
  followSecretsQuestion();
}

// Until it is known who is here every page waits. Some desktops ask for the password of their
// secrets in a window like any other: one press beside it, and this one covers it.
void AppFrameModel::followSecretsQuestion() {
  // Said again and again, it stays for as long as the question does.
  connect(&secretsQuestion_, &QTimer::timeout, this, [] {
    if (platform::SecretsQuestion::isPossible() && QGuiApplication::focusWindow())
      showAppToast(l10n::texts().authKeyringAsks(), 3000);
  });
  follow(providers::authNotifierProvider, [this](const providers::AuthState& account) {
    if (account.isInitial() || account.isLoading())
      secretsQuestion_.start(2s);
    else
      secretsQuestion_.stop();
  });
}

// Recordings end anywhere: with the button, with the meeting, by themselves.
void AppFrameModel::tellOfRecording() {
  const auto file = container().read(providers::endedLocalRecordingProvider);
  if (!file) return;
  const bool isWanted = file->end == End::wanted && !file->isDiskFull;
  // The small window has no room for it. A notice brings the large one back.
  if (isWanted && container().read(providers::pipModeProvider)) return;
  container().set(providers::endedLocalRecordingProvider, std::nullopt);
  if (!isWanted) return tellItHasStopped(*file);
  const auto texts = l10n::texts();
  if (file->path.isEmpty()) return showAppToast(texts.room_localRecordingFailed(), 8000);
  QString text = texts.room_localRecordingSaved(file->path);
  if (file->isPartial) text += u'\n' + texts.room_localRecordingPartial();
  const auto copy = [path = file->path] { QGuiApplication::clipboard()->setText(path); };
  Toasts::instance().show(text, 15000, {texts.chat_copy(), copy});
}

kit::Task<bool> AppFrameModel::mayLoseText(Unsaved::LostWith end, ModalCause cause) {
  if (!Unsaved::any(end)) co_return true;
  // What the user wants last counts.
  if (question_) question_->drop();
  const kit::Completer<bool> answer;
  question_ =
      Modals::instance().askToLeave(cause, [answer](bool leaves) { answer.complete(leaves); });
  co_return co_await answer;
}

bool AppFrameModel::mayClose(QWindow* window) {
  if (closes_ || !Unsaved::any(Unsaved::theWindow)) return true;
  kit::spawn(askAndClose(window), u"[start] closing the window"_s);
  return false;
}

kit::Task<> AppFrameModel::askAndClose(QPointer<QWindow> window) {
  const auto open = life();
  const bool sure = co_await mayLoseText(Unsaved::theWindow, ModalCause::User);
  if (!sure || !open || !window) co_return;
  closes_ = true;
  window->close();
}

void AppFrameModel::windowResized(double width) {
  container().set(providers::windowWidthProvider, width);
}

}  // namespace ui
