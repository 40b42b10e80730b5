#include "ui/room/participant_menu/participant_menu_model.h"

#include <algorithm>

#include "kit/tasks.h"
#include "l10n/localization.h"
#include "providers/account/auth_notifier.h"
#include "providers/account/plan_limits.h"
#include "providers/chat/chat_people.h"
#include "providers/devices/camera_background.h"
#include "providers/joining/pre_meeting_preferences.h"
#include "providers/rights/effective_host.h"
#include "providers/rights/person_facts.h"
#include "providers/rights/rights.h"
#include "providers/room_session/room_notifier.h"
#include "providers/room_view/room_view.h"
#include "providers/room_view/view_prefs.h"
#include "providers/signals/co_hosts.h"
#include "providers/signals/local_recording_room.h"
#include "ui/room/layout/person.h"

using namespace Qt::StringLiterals;

namespace ui {
namespace {

using data::BackgroundEffectType;
using media::TrackSource;
using providers::Act, providers::hasRole;
using room_layout::isMuted, room_layout::sends;

// What choosing the entry of somebody else's device does.
ParticipantMediaAction switchFor(const media::Participant& person, bool isOn, TrackSource source) {
  if (isOn) return ParticipantMediaAction::turnOff;
  return person.permissions.allows(source) ? ParticipantMediaAction::requestOn
                                           : ParticipantMediaAction::none;
}

const media::Participant* find(const providers::RoomState& room, const QString& identity) {
  const auto& people = room.participants();
  const auto found = std::ranges::find(people, identity, &media::Participant::identity);
  return found == people.end() ? nullptr : &*found;
}

}  // namespace

// Collects entries in groups; a line stands between two groups that are not empty.
class ParticipantMenuModel::Rows {
 public:
  QVariantList list;

  void add(Action action, const QString& text, bool enabled = true) {
    if (std::exchange(newGroup_, false) && !list.isEmpty())
      list += QVariantMap{{u"separator"_s, true}};
    list += QVariantMap{{u"value"_s, int(action)},
                        {u"text"_s, text},
                        {u"enabled"_s, enabled},
                        {u"danger"_s, action == Kick}};
  }
  void beginGroup() { newGroup_ = true; }

 private:
  bool newGroup_ = false;
};

bool ParticipantMenuModel::isPinned() const {
  return container().read(providers::roomViewPrefsProvider).isPinned(identity_);
}

bool ParticipantMenuModel::isBlurred() const {
  return container().read(providers::preMeetingPreferencesProvider).backgroundEffect.type ==
         BackgroundEffectType::blur;
}

bool ParticipantMenuModel::isCoHost(const media::Participant& person) const {
  if (hasRole(person, u"host"_s)) return false;
  return hasRole(person, u"cohost"_s) ||
         container().read(providers::coHostProvider).contains(person.identity);
}

bool ParticipantMenuModel::mayRename() const {
  return container().read(providers::mayProvider(Act::rename));
}

bool ParticipantMenuModel::mayChatWith(const QString& chatId) const {
  const auto rules = providers::chatRules(container(), meetingId_);
  return !chatId.isEmpty() && rules.mayStartConversation() && rules.offers(chatId);
}

void ParticipantMenuModel::start() {
  follow(providers::roomNotifierProvider, [this](const providers::RoomState& room) {
    if (!find(room, identity_)) Q_EMIT left();
  });
}

QVariantList ParticipantMenuModel::entries() const {
  const auto room = container().read(providers::roomNotifierProvider);
  const auto* const person = find(room, identity_);
  Rows rows;
  if (person)
    said_ = {{ToggleMic, own(TrackSource::microphone).on},
             {ToggleCamera, own(TrackSource::camera).on},
             {ToggleTargetMic, !isMuted(*person)},
             {ToggleTargetCamera, sends(*person, TrackSource::camera)}};
  if (person && person->isLocal)
    addOwn(rows);
  else if (person)
    addOthers(rows, room, *person);
  return rows.list;
}

providers::DeviceButton ParticipantMenuModel::own(TrackSource source) const {
  return container().read(providers::deviceButtonProvider(source));
}

void ParticipantMenuModel::addOwn(Rows& rows) const {
  const auto texts = l10n::texts();
  if (includeMediaItems_) {
    const auto microphone = own(TrackSource::microphone), camera = own(TrackSource::camera);
    rows.add(ToggleMic,
             microphone.on ? texts.room_tileMuteMyAudio() : texts.room_tileUnmuteMyAudio(),
             microphone.allowed);
    rows.add(ToggleCamera, camera.on ? texts.room_tileStopVideo() : texts.room_tileStartVideo(),
             camera.allowed);
    rows.beginGroup();
  }
  if (container().read(providers::backgroundsOfferedProvider))
    rows.add(ToggleBlur,
             isBlurred() ? texts.room_tileRemoveBlur() : texts.room_tileBlurBackground());
  rows.add(VideoEffects, texts.room_tileVideoEffectsSettings());
  rows.beginGroup();
  rows.add(TogglePin, isPinned() ? texts.room_tileUnpin() : texts.room_tilePin());
  rows.add(ToggleHideSelfView, container().read(providers::roomViewPrefsProvider).hideSelfView
                                   ? texts.room_tileShowSelfView()
                                   : texts.room_tileHideSelfView());
  rows.beginGroup();
  if (container().read(providers::authNotifierProvider).isAuthenticated())
    rows.add(EditProfilePicture, texts.room_tileEditProfilePicture());
  if (mayRename()) rows.add(Rename, texts.room_tileRename());
}

void ParticipantMenuModel::addOthers(Rows& rows, const providers::RoomState& room,
                                     const media::Participant& person) const {
  const auto texts = l10n::texts();
  const bool leads = container().read(providers::effectiveHostProvider);
  const bool phone = person.isPhone(), coHost = isCoHost(person);
  const bool canHelp = !phone && !hasRole(person, u"host"_s);
  const QString id = providers::chatIdOf(person);

  if (includeMediaItems_ && leads) {
    const bool speaks = !isMuted(person), films = sends(person, TrackSource::camera);
    rows.add(ToggleTargetMic,
             speaks  ? texts.room_tileMute()
             : phone ? texts.room_unmute()
                     : texts.room_tileAskToUnmute(),
             speaks || person.permissions.allows(TrackSource::microphone));
    if (!phone)
      rows.add(ToggleTargetCamera,
               films ? texts.room_tileStopVideo() : texts.room_tileAskToStartVideo(),
               films || person.permissions.allows(TrackSource::camera));
  }
  if (mayChatWith(id)) rows.add(Chat, texts.settings_chatGroup());
  rows.add(TogglePin, isPinned() ? texts.room_tileUnpin() : texts.room_tilePin());

  if (room.isHost() && canHelp &&
      (coHost || container().read(providers::planAllowsCoHostProvider))) {
    rows.beginGroup();
    coHost ? rows.add(RevokeCoHost, texts.room_revokeCoHost())
           : rows.add(MakeCoHost, texts.room_makeCoHost());
  }
  if (leads && canHelp && !id.isEmpty() &&
      container().read(providers::planAllowsLocalRecordingProvider)) {
    rows.beginGroup();
    container().read(providers::localRecordingRoomProvider).permitted.contains(id)
        ? rows.add(RevokeLocalRecording, texts.room_revokeLocalRecording())
        : rows.add(AllowLocalRecording, texts.room_allowLocalRecording());
  }
  if (leads) {
    rows.beginGroup();
    rows.add(Kick, texts.room_removeFromMeeting());
  }
}

void ParticipantMenuModel::choose(int action) {
  const auto room = container().read(providers::roomNotifierProvider);
  if (const auto* const person = find(room, identity_)) act(Action(action), *person);
}

void ParticipantMenuModel::act(Action action, const media::Participant& person) {
  using enum ParticipantMediaAction;
  const auto actions = container().read(participantActionsProvider);
  const ParticipantActions::Target target(meetingId_, person);
  const auto go = [](kit::Task<> task) {
    kit::spawn(std::move(task), u"[room] participant menu"_s);
  };
  const auto view = container().holder(providers::roomViewProvider);
  switch (action) {
    case ToggleMic:
      if (const bool on = own(TrackSource::microphone).on; saidOn(action, on) == on)
        go(actions->microphone(toggleSelf, target));
      return;
    case ToggleCamera:
      if (const bool on = own(TrackSource::camera).on; saidOn(action, on) == on)
        go(actions->camera(toggleSelf, target));
      return;
    case ToggleBlur: {
      const auto effect =
          isBlurred() ? data::BackgroundEffect() : data::BackgroundEffect::blurred();
      return go(container().read(providers::cameraBackgroundProvider)->setBackgroundEffect(effect));
    }
    case VideoEffects:
      return view->openSettings(providers::SettingsSection::video);
    case EditProfilePicture:
      return Q_EMIT profilePictureWanted();
    case Rename:
      return go(actions->rename(target.name));
    case TogglePin:
      return container().holder(providers::roomViewPrefsProvider)->togglePin(identity_);
    case ToggleHideSelfView:
      return container().holder(providers::roomViewPrefsProvider)->toggleHideSelfView();
    case Chat:
      if (!target.canonicalId.isEmpty()) view->openDirectChat(target.canonicalId);
      return;
    case ToggleTargetMic:
      return go(actions->microphone(
          switchFor(person, saidOn(action, !isMuted(person)), TrackSource::microphone), target));
    case ToggleTargetCamera:
      return go(
          actions->camera(switchFor(person, saidOn(action, sends(person, TrackSource::camera)),
                                    TrackSource::camera),
                          target));
    case MakeCoHost:
    case RevokeCoHost:
      return go(actions->setCoHost(target, action == MakeCoHost));
    case AllowLocalRecording:
    case RevokeLocalRecording:
      return go(actions->allowRecording(target, action == AllowLocalRecording));
    case Kick:
      return go(actions->remove(target));
  }
}

}  // namespace ui
