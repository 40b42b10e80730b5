#include "providers/room_page/leaving.h"

#include "data/repositories/meeting_repository.h"
#include "kit/tasks.h"
#include "kit/text.h"
#include "kit/uri.h"
#include "l10n/localization.h"
#include "providers/chat/chat_drafts.h"
#include "providers/chat/chat_notifier.h"
#include "providers/chat/mentions.h"
#include "providers/devices/local_media_control.h"
#include "providers/devices/screen_sharing.h"
#include "providers/joining/room_guards.h"
#include "providers/meetings/meeting_details.h"
#include "providers/realtime/websocket_provider.h"
#include "providers/recording/local_recording_controller.h"
#include "providers/rights/effective_host.h"
#include "providers/room_session/room_notifier.h"
#include "providers/room_session/room_reconnect_controller.h"
#include "providers/room_view/room_view.h"
#include "providers/shared_media/shared_media_controller.h"
#include "providers/whiteboard/whiteboard_controller.h"
#include "storage/storage_service.h"

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace providers {
namespace {

kit::Task<> release(std::shared_ptr<services::StorageService> storage,
                    std::shared_ptr<data::MeetingRepository> repository, QString meetingId) {
  try {
    const QString guestId = storage->getOrCreateGuestParticipantId();
    co_await repository->leaveWaitingRoom(meetingId, guestId);
  } catch (const std::exception&) {
    kit::logInfo(u"[room] the admission was not given back: "_s + kit::currentErrorText());
  }
}

}  // namespace

kit::Task<> Leaving::leave() {
  if (asking_ || leaving_) co_return;
  const auto open = context_.life();
  co_await context_.screen.leaveMiniWindow();
  if (!open) co_return;
  if (context_.isHost() && context_.isMeetingStarted()) {
    const bool sure = co_await asksHost();
    if (!open) co_return;
    if (!sure) co_return context_.wantedAt.reset();
  }
  co_await leaveNow();
}

kit::Task<bool> Leaving::asksHost() {
  const auto open = context_.life();
  asking_ = true;
  const auto action = co_await context_.screen.chooseHostLeave();
  if (!open) co_return false;
  asking_ = false;
  if (action != HostLeaveAction::endMeeting) co_return action.has_value();
  co_return co_await endForEveryone();
}

kit::Task<bool> Leaving::asks() {
  if (context_.isHost()) co_return co_await asksHost();
  const auto open = context_.life();
  asking_ = true;
  const bool sure = co_await context_.screen.confirmLeave();
  if (!open) co_return false;
  asking_ = false;
  co_return sure;
}

// He has decided: it happens also when the window is closed before the board is saved.
kit::Task<bool> Leaving::endForEveryone() {
  const auto open = context_.life();
  const auto& values = context_.values;
  const auto change = values.read(core::apiClientProvider)->changing();
  const auto provider = meetingDetailsNotifierProvider(context_.meetingId);
  const auto used = values.keep(provider);
  const auto details = values.holder(provider);
  asking_ = true;
  // He counts himself out already: nobody hears or sees him while the service is asked.
  const auto devices = values.read(localMediaControlProvider);
  kit::spawn(devices->setMicrophoneEnabled(false), u"[room] silent at the end"_s);
  kit::spawn(devices->setCameraEnabled(false), u"[room] unseen at the end"_s);
  kit::spawn(values.read(screenSharingProvider)->setScreenShareEnabled(false),
             u"[room] sharing nothing at the end"_s);
  // Some services would show it to the next visitors.
  values.holder(sharedMediaNotifierProvider(context_.meetingId))->stop();
  co_await values.holder(whiteboardNotifierProvider(context_.meetingId))->saveLast();
  if (open) asking_ = false;
  if (!details->alive()) co_return false;  // he has signed out
  const bool ended = co_await details->stopMeeting();
  if (!open) co_return false;
  if (ended) co_return true;
  context_.screen.showToast(l10n::texts().room_unableToEndMeeting());
  co_return false;
}

kit::Task<> Leaving::leaveNow() {
  if (std::exchange(leaving_, true)) co_return;
  const auto open = context_.life();
  co_await context_.screen.leaveMiniWindow();
  if (!open) co_return;
  context_.markLeft();
  endEverything();
  context_.exit();
}

// Whoever leaves by the button keeps his admission, and so does whom the meeting has lost. On other
// ways he gives it back, unless he leads: there may be nobody else to let him in again.
kit::Task<> Leaving::leaveForGood() {
  const bool isLost = context_.me && !context_.room().isLive();
  if (!isLost && !context_.values.read(effectiveHostProvider)) releaseAdmission();
  co_await leaveNow();
}

// --- Back, and the router ---

kit::Task<> Leaving::goBack() {
  if (leaving_ || asking_) co_return;
  if (context_.values.holder(roomViewProvider)->closeAll()) co_return;
  if (context_.room().isLive())
    co_await askAndLeave();
  else
    co_await leaveForGood();
}

kit::Task<> Leaving::askAndLeave() {
  const auto open = context_.life();
  const bool sure = co_await asks();
  if (!open) co_return;
  if (!sure) co_return context_.wantedAt.reset();
  co_await leaveForGood();
}

bool Leaving::leadsHere(const QString& location) const {
  const auto leadsTo = [path = location.section(u'?', 0, 0)](const QString& meetingId) {
    const QString id = kit::encodeSegment(meetingId);
    return path == u"/join/"_s + id || path == u"/room/"_s + id + u"/preview"_s;
  };
  return leadsTo(context_.meetingId) || leadsTo(context_.entered().seriesId);
}

kit::Task<bool> Leaving::mayLeave() {
  const auto room = context_.room();
  const bool isComing =
      room.isConnecting() || context_.values.read(roomReconnectControllerProvider).isTrying();
  if (leaving_ || !(room.isLive() || isComing)) co_return true;
  const auto elsewhere = context_.values.read(wantedElsewhereProvider);
  if (elsewhere && leadsHere(*elsewhere)) {
    co_await context_.screen.leaveMiniWindow();
    co_return false;
  }
  if (!room.isLive()) co_return true;
  if (elsewhere) context_.wantedAt = elsewhere;
  if (asking_) co_return false;
  const bool wasCovered = context_.screen.closeCover();
  if (elsewhere || !wasCovered)
    kit::spawn(elsewhere ? askAndLeave() : goBack(), u"[room] leaving"_s);
  co_return false;
}

// --- Ending ---

void Leaving::signedOut() {
  context_.markLeft();
  endEverything();
}

void Leaving::releaseAdmission() {
  if (std::exchange(released_, true)) return;
  // It is the account's, and whoever stays with his other device needs it there.
  const auto room = context_.room();
  if (room.end() && room.end()->reason == data::RoomEnd::Reason::joinedElsewhere) return;
  kit::spawn(release(context_.values.read(services::storageServiceProvider),
                     context_.values.read(data::meetingRepositoryProvider), context_.meetingId),
             u"[room] giving the admission back"_s);
}

void Leaving::closeChat() const {
  auto& values = context_.values;
  values.holder(chatNotifierProvider(context_.meetingId))->leave();
  QStringList unsent;
  for (const auto& draft : values.read(chatDrafts(values, context_.meetingId)))
    unsent += draft.unsent();
  if (unsent.isEmpty()) return;
  const auto all = [&](const QString& between) { return mentionsToDisplay(unsent.join(between)); };
  context_.screen.queueToast(
      l10n::texts().chat_notSent() + u": "_s + kit::plainLine(all(u" · "_s), 140), 15s,
      all(u"\n\n"_s));
}

void Leaving::endEverything() const {
  auto& values = context_.values;
  const auto step = [](const char* name, const auto& work) {
    try {
      work();
    } catch (const std::exception&) {
      kit::logWarning(u"[room] teardown step \"%1\" failed: %2"_s.arg(QLatin1StringView(name),
                                                                      kit::currentErrorText()));
    }
  };
  step("localRecording", [&] {
    const auto recorder = values.holder(localRecordingControllerProvider);
    recorder->stop().detach();
    recorder->sceneSource = nullptr;
    recorder->sceneWatcher = nullptr;
  });
  step("reconnectController", [&] { values.holder(roomReconnectControllerProvider)->stop(); });
  step("chat", [&] { values.holder(chatNotifierProvider(context_.meetingId))->leave(); });
  // A guest is known to the service by this meeting alone. Who is signed in goes on listening.
  step("webSocket", [&] {
    if (!context_.isSignedIn()) values.holder(webSocketNotifierProvider)->disconnect();
  });
  step("room", [&] { values.holder(roomNotifierProvider)->disconnect().detach(); });
}

}  // namespace providers
