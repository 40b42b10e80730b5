#include "pre_meeting_model.h"

#include "data/models/background_effect.h"
#include "kit/state/basics.h"
#include "providers/account/auth_notifier.h"
#include "providers/app/app_router.h"
#include "providers/app/ring_provider.h"
#include "providers/devices/camera_background.h"
#include "providers/devices/room_media_values.h"
#include "providers/joining/join_values.h"
#include "providers/joining/room_guards.h"
#include "providers/realtime/websocket_provider.h"
#include "providers/room_session/room_notifier.h"
#include "services/media/mic_test.h"
#include "services/media/token_ahead.h"
#include "ui/devices/camera_preview.h"
#include "ui/devices/device_settings.h"
#include "ui/widgets/toasts.h"

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace ui {
namespace {

using Texts = l10n::AppLocalizations;

// A slow service does not keep the user from his camera. Without its answer nobody knows whether he
// leads the meeting, so joining waits longer; the waiting room asks by itself after that.
constexpr auto longestWait = 3s;
constexpr auto longestJoin = 10s;
constexpr auto askEvery = 10s;  // hosts change the rules meanwhile

Message textOf(const QString& blockReason) {
  static const std::pair<QString, Message> known[] = {
      {u"LINK_EXPIRED"_s, &Texts::room_linkExpired},
      {u"CANCELLED"_s, &Texts::meeting_hasBeenCancelled},
      {u"NOT_FOUND"_s, &Texts::meeting_notFoundCheckId}};
  for (const auto& [reason, text] : known)
    if (reason == blockReason) return text;
  return &Texts::room_cantJoinTitle;
}

}  // namespace

PreMeetingModel::~PreMeetingModel() {
  if (microphoneOn_) container().holder(services::micTestProvider)->stop();
}

QString PreMeetingModel::blockTitle() const {
  return facts_.blockReason   ? shown(&Texts::room_cantJoinTitle)
         : failure_.isEmpty() ? QString()
                              : shown(&Texts::room_unableToAccessDevices);
}

QString PreMeetingModel::blockText() const {
  return facts_.blockReason ? shown(textOf(*facts_.blockReason)) : failure_;
}

QString PreMeetingModel::ownName() const {
  const auto user = container().read(providers::authNotifierProvider).user();
  const auto entered = container().read(providers::joinValuesProvider(meetingId_));
  return user ? user->fullName() : entered.guestName.value_or(QString());
}

bool PreMeetingModel::isSwitchingCamera() const {
  return cameraOn_ && container().read(cameraPreviewProvider).opening;
}

// --- The beginning ---

void PreMeetingModel::start() { kit::spawn(prepare(), u"[join] preparing the preview"_s); }

kit::Task<> PreMeetingModel::prepare() {
  const auto open = life();
  const auto clock = container().read(kit::clockProvider);
  auto facts = kit::withTimeout(*clock, longestWait, askService());
  try {
    // A camera can be open in one place only.
    co_await leaveLiveRoom();
    if (!open) co_return;
    const auto background = container().read(providers::cameraBackgroundProvider);
    background->restore();
    if (!open) co_return;
    advice_.startWith(container());
    microphoneAvailable_ = !container().read(providers::audioInputDevicesProvider).empty();
    if (!microphoneAvailable_) {
      const bool answers = co_await microphoneAnswers();
      if (!open) co_return;
      microphoneAvailable_ = answers;
    }
    followDevices();
  } catch (const std::exception&) {
    if (open) failure_ = kit::currentErrorText();
  }
  if (!open) co_return;
  try {
    co_await facts;
  } catch (const kit::TimedOut&) {
    kit::logInfo(u"[join] the service is slow; its answer is taken up when it comes"_s);
  }
  if (!open) co_return;
  ready_ = true;
  Q_EMIT changed();
}

kit::Task<> PreMeetingModel::leaveLiveRoom() {
  const auto open = life();
  if (container().read(providers::roomNotifierProvider).isDisconnected()) co_return;
  co_await container().holder(providers::roomNotifierProvider)->disconnect();
  // Who is signed in goes on listening.
  if (open && !container().read(providers::authNotifierProvider).user())
    container().holder(providers::webSocketNotifierProvider)->disconnect();
}

kit::Task<> PreMeetingModel::askService() {
  const auto open = life();
  const auto facts = co_await providers::loadEntryFacts(container(), meetingId_);
  if (!open) co_return;
  if (answered_.done()) co_return renew(facts);
  adopt(facts);
  answered_.complete();
  const auto askAgain = [this] {
    if (!joining_) kit::spawn(askService(), u"[join] the meeting's rules"_s);
  };
  asking_ = container().read(kit::clockProvider)->every(askEvery, askAgain);
  // Whoever is called may have been kept out until a moment ago.
  keep(container().subscribe(providers::ringProvider,
                             [askAgain](const auto*, const auto&) { askAgain(); }));
}

// A token that was fetched under other rules would lead past the new ones.
void PreMeetingModel::renew(const providers::EntryFacts& facts) {
  const bool saysNothing = !facts.isKnown && !facts.blockReason;
  if (saysNothing || facts == facts_) return;
  container().read(services::tokenAheadProvider)->clear();
  adopt(facts);
}

void PreMeetingModel::adopt(const providers::EntryFacts& facts) {
  facts_ = facts;
  const bool isKeptOut = facts_.blockReason.has_value();
  if (isKeptOut || !facts_.cameraAllowed) cameraOn_ = false;
  if ((isKeptOut || !facts_.microphoneAllowed) && microphoneOn_) switchMicrophone();
  auto entered = container().read(providers::joinValuesProvider(meetingId_));
  if (facts_.isKnown) meetingId_ = facts_.meetingUuid;
  if (!entered.passcode) entered.passcode = facts_.passcode;
  entered.seriesId = facts_.seriesId;
  entered.opensAt = facts_.opensAt;
  container().set(providers::joinValuesProvider(meetingId_), entered);
  Q_EMIT changed();
}

// --- Camera and microphone ---

// Where no microphone is listed there may be one all the same.
kit::Task<bool> PreMeetingModel::microphoneAnswers() {
  const auto clock = container().read(kit::clockProvider);
  const auto client = container().read(services::mediaClientProvider);
  auto opening = client->openMicrophone({});
  try {
    const auto microphone = co_await kit::withTimeout(*clock, longestWait, std::move(opening));
    microphone->stop();
    co_return true;
  } catch (const std::exception&) {
    co_return false;
  }
}

void PreMeetingModel::followDevices() {
  follow(providers::mediaDevicesProvider, [this](const services::DeviceLists& devices) {
    cameraAvailable_ = cameraAvailable_ || !devices.cams.empty();
    microphoneAvailable_ = microphoneAvailable_ || !devices.mics.empty();
    Q_EMIT changed();
  });
  if (!cameraAvailable_)
    notice_ = microphoneAvailable_ ? &Texts::room_noCameraAudioOnly : &Texts::room_noCameraOrMic;
  follow(providers::preMeetingPreferencesProvider, [this](const auto&) {
    if (microphoneOn_) listen();
  });
  // Later, because the news may arise from turning the camera on.
  follow(cameraPreviewProvider, [this](const auto&) {
    kit::postNextTurn([this, open = life()] {
      if (open) lookAtCamera();
    });
  });
  follow(providers::microphoneMutedProvider, [this](bool) { Q_EMIT changed(); });
  keep(providers::onMutedReplaced(container(), [this] {
    if (microphoneOn_) switchMicrophone();
  }));
  follow(services::micTestProvider, [this](const auto&) { Q_EMIT levelsChanged(); });
  keep(container().subscribe(data::backgroundEffectFailuresProvider, [](const auto*, const auto&) {
    showAppToast(l10n::texts().room_bgEffectUnavailable());
  }));
}

void PreMeetingModel::lookAtCamera() {
  if (cameraOn_ && container().read(cameraPreviewProvider).failed) {
    cameraOn_ = false;
    notice_ = &Texts::room_cameraUnavailableAudioOnly;
  }
  Q_EMIT changed();
}

void PreMeetingModel::toggleCamera() {
  if (!facts_.cameraAllowed) return showAppToast(l10n::texts().room_videoDisabledByHost());
  if (!cameraAvailable_) return showAppToast(l10n::texts().room_cameraUnavailableAudioOnly());
  cameraOn_ = !cameraOn_;
  if (cameraOn_) notice_ = nullptr;
  Q_EMIT changed();
}

void PreMeetingModel::toggleMicrophone() {
  const bool on = !isMicrophoneOn();
  if (on && !facts_.microphoneAllowed)
    return showAppToast(l10n::texts().room_audioDisabledByHost());
  if (!microphoneAvailable_) return;
  if (on) {
    const auto chosen = container().read(providers::preMeetingPreferencesProvider).micDeviceId;
    container().read(services::mediaClientProvider)->unmuteMicrophone(chosen.value_or(QString()));
  }
  if (microphoneOn_ != on) switchMicrophone();
}

bool PreMeetingModel::isMicrophoneOn() const {
  return microphoneOn_ && !container().read(providers::microphoneMutedProvider);
}

void PreMeetingModel::switchMicrophone() {
  microphoneOn_ = !microphoneOn_;
  if (microphoneOn_)
    listen();
  else
    container().holder(services::micTestProvider)->stop();
  Q_EMIT changed();
}

void PreMeetingModel::listen() {
  container()
      .holder(services::micTestProvider)
      ->listen(container().read(providers::preMeetingPreferencesProvider).micDeviceId);
}

void PreMeetingModel::openDeviceSettings(bool atBackgrounds) {
  showDeviceSettings(this, atBackgrounds);
}

QVariantList PreMeetingModel::levels() const {
  QVariantList levels;
  if (microphoneOn_)
    for (const double level : container().read(services::micTestProvider).bandLevels)
      levels += level;
  return levels;
}

// --- Into the meeting ---

void PreMeetingModel::join() {
  if (!joining_ && ready_ && blockTitle().isEmpty())
    kit::spawn(enter(), u"[join] entering the meeting"_s);
}

// The token comes along, and not earlier: it would lead past what the host has changed since, such
// as the passcode.
kit::Task<> PreMeetingModel::askAtDoor() {
  const auto session = container().holder(providers::roomNotifierProvider);
  const auto entered = container().read(providers::joinValuesProvider(meetingId_));
  auto facts = askService();
  if (facts_.leadsStraightIn())
    co_await session->prewarm(meetingId_, entered.guestName, entered.passcode);
  co_await facts;
}

kit::Task<> PreMeetingModel::enter() {
  const auto open = life();
  joining_ = true;
  Q_EMIT changed();
  const auto clock = container().read(kit::clockProvider);
  const auto firstAnswer = [](kit::Completer<> answered) -> kit::Task<> { co_await answered; };
  const bool isFirst = !answered_.done();
  bool isHeard = false;
  try {
    co_await kit::withTimeout(*clock, isFirst ? longestJoin : longestWait,
                              isFirst ? firstAnswer(answered_) : askAtDoor());
    isHeard = true;
  } catch (const kit::TimedOut&) {
    kit::logInfo(u"[join] entering without the service's answer"_s);
  }
  if (!open) co_return;
  if (!isHeard) container().read(services::tokenAheadProvider)->clear();
  if (facts_.blockReason) {
    joining_ = false;
    co_return Q_EMIT changed();
  }
  // The meeting opens the camera anew.
  const auto release = container().read(providers::previewCaptureReleaseProvider);
  if (release) co_await (*release)();
  if (!open) co_return;
  auto preferences = container().read(providers::preMeetingPreferencesProvider);
  preferences.decide(cameraOn_, isMicrophoneOn());
  container().set(providers::preMeetingPreferencesProvider, preferences);
  if (microphoneOn_) container().holder(services::micTestProvider)->stop();
  container().holder(providers::roomReentryGuardProvider)->allowRejoin(meetingId_);
  const QString room = u"/room/"_s + kit::encodeSegment(meetingId_);
  container()
      .read(providers::appRouterProvider)
      ->go(facts_.leadsStraightIn() ? room : room + u"/waiting"_s);
}

void PreMeetingModel::leave() {
  const auto router = container().read(providers::appRouterProvider);
  if (router->canPop()) return router->pop();
  const bool signedIn = container().read(providers::authNotifierProvider).user().has_value();
  router->go(signedIn ? container().read(providers::meetingOriginProvider).value_or(u"/home"_s)
                      : u"/guest-join"_s);
}

}  // namespace ui
