#include "ui/room/participant_menu/participant_actions.h"

#include "data/repositories/meeting_repository.h"
#include "kit/tasks.h"
#include "l10n/localization.h"
#include "providers/devices/local_media_control.h"
#include "providers/rights/person_facts.h"
#include "providers/room_session/room_notifier.h"
#include "providers/signals/participant_requests.h"
#include "ui/room/layout/person.h"
#include "ui/room/participant_menu/display_name_dialog.h"
#include "ui/widgets/modals.h"
#include "ui/widgets/toasts.h"

using namespace Qt::StringLiterals;

namespace ui {

using enum ParticipantMediaAction;
using providers::Act;

ParticipantActions::Target::Target(QString meeting, const media::Participant& person)
    : meetingId(std::move(meeting)),
      identity(person.identity),
      canonicalId(providers::chatIdOf(person)),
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
  QString result = failed;
  try {
    co_await std::move(work);
    result = done;
  } catch (const providers::NotAllowed& refusal) {
    result = refusal.text();
  } catch (const std::exception&) {
    kit::logWarning(u"[room] an action on a participant failed: "_s + kit::currentErrorText());
  }
  say(result);
}

// A question or an open menu may have outlived the role.
kit::Task<> ParticipantActions::as(Act act, Work work) {
  demand(ref_, act);
  co_await work();
}

kit::Task<> ParticipantActions::microphone(ParticipantMediaAction action, Target target) {
  const auto kept = shared_from_this();
  const auto texts = l10n::texts();
  const QString failed = texts.room_participantMuteFailed(target.name);
  if (action == toggleSelf) {
    co_await report(ref_.read(providers::localMediaControlProvider)->toggleMicrophone(), {},
                    texts.room_unableToUpdateMicrophone());
  } else if (action == turnOff) {
    co_await report(mute(target, true, u"audio"_s), texts.room_participantMuted(target.name),
                    failed);
  } else if (action == requestOn && target.isPhone) {
    co_await report(mute(target, false, u"audio"_s), texts.room_participantUnmuted(target.name),
                    failed);
  } else if (action == requestOn) {
    const auto requests = ref_.holder(providers::participantRequestsProvider);
    co_await report(as(Act::lead, [=] { return requests->askToUnmute(target.identity); }),
                    texts.room_askToUnmuteSent(target.name), failed);
  }
}

kit::Task<> ParticipantActions::mute(Target target, bool muted, QString kind) {
  const auto service = ref_.read(data::meetingRepositoryProvider);
  return as(Act::lead, [=, token = chatToken()] {
    return service->muteParticipant(target.meetingId, target.identity, muted, token, kind);
  });
}

kit::Task<> ParticipantActions::camera(ParticipantMediaAction action, Target target) {
  const auto kept = shared_from_this();
  const auto texts = l10n::texts();
  if (action == toggleSelf) {
    co_await report(ref_.read(providers::localMediaControlProvider)->toggleCamera(), {},
                    texts.room_unableToUpdateCamera());
  } else if (action == turnOff) {
    co_await report(mute(target, true, u"video"_s), texts.room_participantVideoStopped(target.name),
                    texts.room_participantVideoStopFailed(target.name));
  } else if (action == requestOn) {
    const auto requests = ref_.holder(providers::participantRequestsProvider);
    co_await report(as(Act::lead, [=] { return requests->askToStartVideo(target.identity); }),
                    texts.room_askToStartVideoSent(target.name),
                    texts.room_participantMuteFailed(target.name));
  }
}

kit::Task<> ParticipantActions::setCoHost(Target target, bool isCoHost) {
  const auto kept = shared_from_this();
  const auto texts = l10n::texts();
  const auto service = ref_.read(data::meetingRepositoryProvider);
  if (target.canonicalId.isEmpty()) co_return say(texts.room_coHostFailed());
  const Work change = [=] {
    return isCoHost ? service->grantCoHost(target.meetingId, target.canonicalId, target.identity,
                                           target.name)
                    : service->revokeCoHost(target.meetingId, target.canonicalId);
  };
  co_await report(
      as(Act::appointCoHosts, change),
      isCoHost ? texts.room_coHostGranted(target.name) : texts.room_coHostRevoked(target.name),
      texts.room_coHostFailed());
}

kit::Task<> ParticipantActions::allowRecording(Target target, bool allowed) {
  const auto kept = shared_from_this();
  const auto texts = l10n::texts();
  const QString failed = texts.room_localRecordingPermissionFailed();
  const auto service = ref_.read(data::meetingRepositoryProvider);
  if (target.canonicalId.isEmpty()) co_return say(failed);
  const Work change = [=, token = chatToken()] {
    return allowed ? service->permitLocalRecording(target.meetingId, target.canonicalId,
                                                   target.identity, target.name, token)
                   : service->revokeLocalRecording(target.meetingId, target.canonicalId, token);
  };
  co_await report(as(Act::lead, change),
                  allowed ? texts.room_localRecordingPermitted(target.name)
                          : texts.room_localRecordingPermissionRevoked(target.name),
                  failed);
}

kit::Task<> ParticipantActions::remove(Target target) {
  const auto kept = shared_from_this();
  const auto texts = l10n::texts();
  const auto answer = co_await kit::arrival(showAppConfirm(
      texts.room_removeParticipantTitle(), texts.room_removeParticipantMessage(target.name),
      texts.room_remove(), AppModalKind::Destructive));
  if (answer.value_or(std::nullopt) != true || !ref_.alive()) co_return;
  const auto service = ref_.read(data::meetingRepositoryProvider);
  const Work kick = [=, token = chatToken()] {
    return service->kickParticipant(target.meetingId, target.identity, token);
  };
  co_await report(as(Act::lead, kick), texts.room_participantRemoved(target.name),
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
