#include "providers/recording/local_recording_controller.h"

#include <QRegularExpression>

#include "data/failure.h"
#include "l10n/localization.h"
#include "providers/meetings/meeting_details.h"
#include "providers/realtime/websocket_provider.h"
#include "providers/recording/record_control.h"
#include "providers/rights/own_place.h"
#include "providers/rights/rights.h"
#include "providers/room_session/room_notifier.h"
#include "providers/signals/local_recording_room.h"

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace providers {
namespace {

using enum LocalRecordingStatus;

QString nameOf(LocalRecordingStatus status) {
  static const QStringList names{u"idle"_s, u"starting"_s, u"recording"_s, u"paused"_s,
                                 u"stopping"_s};
  return names.at(static_cast<int>(status));
}

QString fileNameFor(QString title, kit::Instant now) {
  static const QRegularExpression forbidden(uR"([\\/:*?"<>|]+)"_s);
  title = title.replace(forbidden, u" "_s).trimmed();
  if (title.isEmpty()) title = u"Meeting"_s;
  // File systems end a name at 255 bytes, and a letter can take four.
  while (title.toUtf8().size() > 200 || title.back().isHighSurrogate()) title.chop(1);
  return title + now.toLocal().toDateTime().toString(u" yyyy-MM-dd HH.mm.ss"_s);
}

services::LocalRecordingBackendNative::SceneProvider scenesOf(
    LocalRecordingController::SceneSource source, LocalRecordingController::SceneWatcher watcher) {
  return [source = std::move(source), watcher = std::move(watcher),
          guest = std::string()]() mutable {
    const auto input = source();
    auto scene = input ? services::buildRecordingScene(*input, guest) : services::RecordingScene();
    guest = scene.guest;
    if (watcher) watcher(scene);
    return scene;
  };
}

// The recorder's own name for what keeps it from recording; empty for other failures.
QString refusalOf(const std::exception_ptr& error) {
  try {
    std::rethrow_exception(error);
  } catch (const host::ChannelError& refusal) {
    return refusal.code;
  } catch (...) {
    return {};
  }
}

}  // namespace

LocalRecordingStatus LocalRecordingController::build() {
  ref().onDispose([this] { attempts_.next(); });
  // The stop of a long recording is not told with what has ended meanwhile.
  ref().listen(sessionChatTokenProvider, [this](const QString*, const QString& token) {
    if (announced_ && !token.isEmpty()) announced_->chatToken = token;
  });
  return idle;
}

// --- Start ---

kit::Task<> LocalRecordingController::start(QString meetingId, QString title) {
  const auto kept = self();
  if (state() != idle) co_return;
  if (!sceneSource || !sceneSource())
    throw data::Failure(u"No scene source — is the meeting page mounted?"_s);
  const auto announcement = announcementFor(meetingId);
  if (!announcement) throw data::Failure(u"Not connected"_s);
  demand(ref(), Act::recordHere);

  const auto attempt = attempts_.next();
  backend_ = ref().read(services::createLocalRecordingBackendProvider)();
  backend_->onEndedEarly = [this, life = std::weak_ptr(self())] {
    if (const auto kept = life.lock(); kept && isActive()) stop(End::failed).detach();
  };
  setStatus(starting);
  const auto run = [this, attempt, backend = backend_, announcement, title] {
    return begin(attempt, backend, *announcement, title);
  };
  co_await recordings_.run(run);
}

std::optional<LocalRecordingController::Announcement> LocalRecordingController::announcementFor(
    const QString& meetingId) const {
  const auto room = ref().read(roomNotifierProvider);
  const QString identity = ref().read(ownPlaceProvider).self.identity;
  if (!room.isLive() || identity.isEmpty()) return std::nullopt;
  const auto* const me = room.localParticipant();
  QString name = me ? me->name : QString();
  if (name.isEmpty()) name = room.token()->participantName.value_or(identity);
  return Announcement{meetingId, identity, name, room.chatToken()};
}

kit::Task<> LocalRecordingController::begin(Attempt attempt, Backend backend,
                                            Announcement announcement, QString title) {
  const auto kept = self();
  if (!attempt.current()) co_return;
  const auto clock = ref().read(kit::clockProvider);
  const auto scenes = scenesOf(sceneSource, sceneWatcher);
  bool announced = false;  // or may be
  std::exception_ptr failure;
  try {
    co_await backend->prepare(fileNameFor(title, clock->now()));
    if (attempt.current()) {
      announced = true;
      co_await announce(announcement);
    }
    if (attempt.current()) {
      const services::LocalRecordingSettings settings{.meetingId = announcement.meetingId};
      co_await kit::withTimeout(*clock, 20s, backend->start(scenes, settings));
    }
  } catch (...) {
    failure = std::current_exception();
  }
  // Whoever stopped the recording meanwhile has ended the backend already.
  const bool wanted = attempt.current();
  if (wanted && !failure) {
    announced_ = announcement;
    co_return setStatus(recording);
  }
  if (announced) reportStop(announcement).detach();
  if (!wanted) co_return kit::logInfo(u"[localrec] stopped before it began"_s);
  backend_.reset();
  backend->abort().detach();
  setStatus(idle);
  std::rethrow_exception(failure);
}

// --- Stop ---

kit::Task<> LocalRecordingController::stop(End end) {
  const auto kept = self();
  if (!backend_) co_return;
  const auto backend = std::exchange(backend_, nullptr);
  const auto announced = std::exchange(announced_, std::nullopt);
  const bool began = state() != starting;
  attempts_.next();
  setStatus(idle);
  if (!began) co_return backend->abort().detach();
  // At once: the file takes a while, and the program may be about to end.
  if (announced) reportStop(*announced).detach();
  co_await recordings_.run([this, backend, end] { return finish(backend, end); });
}

kit::Task<> LocalRecordingController::finish(Backend backend, End end) {
  const auto kept = self();
  const auto clock = ref().read(kit::clockProvider);
  services::LocalRecordingBackendNative::File file;
  try {
    file = co_await kit::withTimeout(*clock, 30s, backend->stop());
  } catch (const std::exception&) {
    kit::logError(u"[localrec] stop failed: "_s + kit::currentErrorText());
  }
  file.end = end;
  if (alive()) ref().set(endedLocalRecordingProvider, file);
}

// --- While it runs ---

kit::Task<> LocalRecordingController::pause() { return setPaused(true); }
kit::Task<> LocalRecordingController::resume() { return setPaused(false); }

kit::Task<> LocalRecordingController::setPaused(bool pausing) {
  const auto kept = self();
  if (state() != (pausing ? recording : paused)) co_return;
  const auto attempt = attempts_.current();
  const auto backend = backend_;
  if (pausing)
    co_await backend->pause();
  else
    co_await backend->resume();
  if (alive() && attempt.current()) setStatus(pausing ? paused : recording);
}

kit::Task<> LocalRecordingController::reportStillRecording() {
  const auto kept = self();
  if (!alive() || !isActive() || !announced_) co_return;
  const auto announcement = announcementFor(announced_->meetingId);
  if (!announcement) co_return;
  const auto attempt = attempts_.current();
  try {
    co_await announce(*announcement);
  } catch (const std::exception&) {
    co_return kit::logWarning(u"[localrec] could not re-announce after reconnect: "_s +
                              kit::currentErrorText());
  }
  if (attempt.current())
    announced_ = announcement;
  else
    reportStop(*announcement).detach();
}

kit::Task<> LocalRecordingController::endForgotten(QString meetingId) {
  const auto kept = self();
  const auto announcement = announcementFor(meetingId);
  const auto known = ref().read(localRecordingRoomProvider).recorders;
  if (state() != idle || !announcement || !known.contains(announcement->identity)) co_return;
  kit::logInfo(u"[localrec] a former recording ended without a word"_s);
  co_await reportStop(*announcement);
}

// --- The service ---

kit::Task<> LocalRecordingController::announce(Announcement announcement) const {
  const auto kept = self();
  const auto repository = ref().read(data::meetingRepositoryProvider);
  co_await repository->startLocalRecording(announcement.meetingId, announcement.identity,
                                           announcement.displayName, announcement.chatToken);
  // The service tells everybody, but the channel may not be up at this moment.
  if (alive())
    ref()
        .holder(localRecordingRoomProvider)
        ->recorderStarted(announcement.identity, announcement.displayName);
}

// Never fails. With the token of the announcement: the room may be left by now. Otherwise the
// others would go on reading that they are recorded, so an outage only delays it.
kit::Task<> LocalRecordingController::reportStop(Announcement announced) {
  const auto kept = self();
  if (!alive()) co_return;
  ref().holder(localRecordingRoomProvider)->recorderStopped(announced.identity);
  const auto repository = ref().read(data::meetingRepositoryProvider);
  const auto clock = ref().read(kit::clockProvider);
  for (const auto pause : {3s, 10s, 30s, 60s, 0s}) {
    try {
      co_return co_await repository->stopLocalRecording(announced.meetingId, announced.identity,
                                                        announced.chatToken);
    } catch (const data::Unavailable&) {
      kit::logInfo(u"[localrec] stop report failed: "_s + kit::currentErrorText());
    } catch (const std::exception&) {
      const QString error = kit::currentErrorText();
      co_return kit::logInfo(u"[localrec] stop report "_s + (error.contains(u"not live")
                                                                 ? u"skipped (meeting over)"_s
                                                                 : u"failed: "_s + error));
    }
    if (pause == 0s) co_return;
    co_await kit::sleep(*clock, pause);
    // The next recording has announced itself, and ends by its own report.
    if (!alive() || state() != idle) co_return;
  }
}

void LocalRecordingController::setStatus(LocalRecordingStatus next) {
  if (!alive())
    return kit::logInfo(u"[localrec] status "_s + nameOf(next) +
                        u" dropped — controller disposed"_s);
  kit::logInfo(u"[localrec] status "_s + nameOf(state()) + u" -> "_s + nameOf(next));
  setState(next);
}

// --- The record button ---

kit::Task<> LocalRecordingController::change(bool record, QString meetingId, ShowText show) {
  const auto kept = self();
  if (record == (state() != idle)) co_return;
  try {
    if (!record) {
      if (isActive()) show(l10n::texts().room_localRecordingSaving());
      co_await stop();
    } else {
      const auto meeting = meetingOf(ref().read(meetingDetailsNotifierProvider(meetingId)));
      const QString title = meeting ? meeting->title : QString();
      co_await start(meetingId, title);
    }
  } catch (const std::exception&) {
    show(localRecordingErrorText(std::current_exception()));
  }
}

QString localRecordingErrorText(const std::exception_ptr& error) {
  const QString refusal = refusalOf(error);
  if (refusal == u"unsupported") return l10n::texts().room_recordNotOnThisDevice();
  if (refusal == u"disk_full") return l10n::texts().room_localRecordingDiskFull();
  return recordingErrorText(error);
}

const kit::NotifierProvider<LocalRecordingController> localRecordingControllerProvider{
    "localRecording", kit::Keep::always};
const kit::Cell<std::optional<services::LocalRecordingBackendNative::File>>
    endedLocalRecordingProvider{"endedLocalRecording"};

}  // namespace providers
