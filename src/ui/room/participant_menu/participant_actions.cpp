#include "ui/room/participant_menu/participant_actions.h"

#include "data/repositories/meeting_repository.h"
#include "kit/tasks.h"
#include "l10n/localization.h"
#include "providers/devices/local_media_control.h"
#include "providers/room_session/room_notifier.h"
#include "providers/signals/participant_requests.h"
#include "ui/room/layout/person.h"
#include "ui/room/participant_menu/display_name_dialog.h"
#include "ui/room/participant_menu/participant_facts.h"
#include "ui/widgets/modals.h"
#include "ui/widgets/toasts.h"

using namespace Qt::StringLiterals;

namespace ui {

using enum ParticipantMediaAction;

ParticipantActions::Target::Target(QString meeting, const media::Participant& person)
    : meetingId(std::move(meeting)),
      identity(person.identity),
      canonicalId(canonicalIdOf(person)),
      name(room_layout::displayNameOf(person)),
      isPhone(person.isPhone()) {
  if (name.isEmpty()) name = l10n::texts().room_participant();
}

std::optional<QString> ParticipantActions::chatToken() const {
  return ref_.read(providers::roomNotifierProvider).chatToken();
}

void ParticipantActions::say(const QString& text) const {
  if (!text.isEmpty() && ref_.alive() && ref_.read(providers::roomNotifierProvider).isLive())
    showAppToast(text);
}

kit::Task<> ParticipantActions::report(kit::Task<> work, QString done, QString failed) {
  const auto kept = shared_from_this();
  bool worked = false;
  try {
    co_await std::move(work);
    worked = true;
  } catch (const std::exception&) {
    kit::logWarning(u"[room] an action on a participant failed: "_s + kit::currentErrorText());
  }
  say(worked ? done : failed);
}

kit::Task<> ParticipantActions::microphone(ParticipantMediaAction action, Target target) {
  const auto kept = shared_from_this();
  const auto texts = l10n::texts();
  const auto service = ref_.read(data::meetingRepositoryProvider);
  const QString failed = texts.room_participantMuteFailed(target.name);
  if (action == toggleSelf) {
    co_await ref_.read(providers::localMediaControlProvider)->toggleMicrophone();
  } else if (action == turnOff) {
    co_await report(service->muteParticipant(target.meetingId, target.identity, true, chatToken()),
                    texts.room_participantMuted(target.name), failed);
  } else if (action == requestOn && target.isPhone) {
    co_await report(service->muteParticipant(target.meetingId, target.identity, false, chatToken()),
                    texts.room_participantUnmuted(target.name), failed);
  } else if (action == requestOn) {
    co_await report(
        ref_.holder(providers::participantRequestsProvider)->askToUnmute(target.identity),
        texts.room_askToUnmuteSent(target.name), failed);
  }
}

kit::Task<> ParticipantActions::camera(ParticipantMediaAction action, Target target) {
  const auto kept = shared_from_this();
  const auto texts = l10n::texts();
  if (action == toggleSelf) {
    co_await ref_.read(providers::localMediaControlProvider)->toggleCamera();
  } else if (action == turnOff) {
    const auto service = ref_.read(data::meetingRepositoryProvider);
    co_await report(
        service->muteParticipant(target.meetingId, target.identity, true, chatToken(), u"video"_s),
        texts.room_participantVideoStopped(target.name),
        texts.room_participantVideoStopFailed(target.name));
  } else if (action == requestOn) {
    co_await report(
        ref_.holder(providers::participantRequestsProvider)->askToStartVideo(target.identity),
        texts.room_askToStartVideoSent(target.name), texts.room_participantMuteFailed(target.name));
  }
}

kit::Task<> ParticipantActions::setCoHost(Target target, bool isCoHost) {
  const auto kept = shared_from_this();
  const auto texts = l10n::texts();
  const QString failed = texts.room_coHostFailed();
  const auto service = ref_.read(data::meetingRepositoryProvider);
  if (target.canonicalId.isEmpty()) {
    say(failed);
  } else if (isCoHost) {
    co_await report(
        service->grantCoHost(target.meetingId, target.canonicalId, target.identity, target.name),
        texts.room_coHostGranted(target.name), failed);
  } else {
    co_await report(service->revokeCoHost(target.meetingId, target.canonicalId),
                    texts.room_coHostRevoked(target.name), failed);
  }
}

kit::Task<> ParticipantActions::allowRecording(Target target, bool allowed) {
  const auto kept = shared_from_this();
  const auto texts = l10n::texts();
  const QString failed = texts.room_localRecordingPermissionFailed();
  const auto service = ref_.read(data::meetingRepositoryProvider);
  if (target.canonicalId.isEmpty()) {
    say(failed);
  } else if (allowed) {
    co_await report(service->permitLocalRecording(target.meetingId, target.canonicalId,
                                                  target.identity, target.name, chatToken()),
                    texts.room_localRecordingPermitted(target.name), failed);
  } else {
    co_await report(
        service->revokeLocalRecording(target.meetingId, target.canonicalId, chatToken()),
        texts.room_localRecordingPermissionRevoked(target.name), failed);
  }
}

kit::Task<> ParticipantActions::remove(Target target) {
  const auto kept = shared_from_this();
  const auto texts = l10n::texts();
  const auto answer = co_await kit::arrival(showAppConfirm(
      texts.room_removeParticipantTitle(), texts.room_removeParticipantMessage(target.name),
      texts.room_remove(), AppModalKind::Destructive));
  if (answer.value_or(std::nullopt) != true || !ref_.alive()) co_return;
  const auto service = ref_.read(data::meetingRepositoryProvider);
  co_await report(service->kickParticipant(target.meetingId, target.identity, chatToken()),
                  texts.room_participantRemoved(target.name),
                  texts.room_participantRemoveFailed(target.name));
}

kit::Task<> ParticipantActions::rename(QString currentName) {
  const auto kept = shared_from_this();
  const QString name = co_await askDisplayName(currentName);
  if (name.isEmpty() || !ref_.alive()) co_return;
  co_await report(ref_.holder(providers::roomNotifierProvider)->updateDisplayName(name), {},
                  l10n::texts().room_renameFailed());
}

const kit::Provider<std::shared_ptr<ParticipantActions>> participantActionsProvider{
    "participantActions",
    [](kit::Ref ref) { return std::make_shared<ParticipantActions>(std::move(ref)); }};

}  // namespace ui
