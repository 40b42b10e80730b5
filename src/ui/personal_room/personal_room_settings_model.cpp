#include "ui/personal_room/personal_room_settings_model.h"

#include <QRegularExpression>

#include "kit/text.h"
#include "providers/account/plan_limits.h"
#include "providers/app/server_config_provider.h"
#include "ui/widgets/toasts.h"

using namespace Qt::StringLiterals;

namespace ui {
namespace {

using Texts = l10n::AppLocalizations;

// People type it in groups.
QString digitsOf(QString text) {
  static const QRegularExpression blanks(u"\\s+"_s);
  return kit::usualDigits(text).remove(blanks);
}

Message wrongNumber(const QString& text) {
  static const QRegularExpression right(u"^[1-9][0-9]{15}$"_s);
  return right.match(digitsOf(text)).hasMatch() ? nullptr : &Texts::pmi_meetingIdInvalid;
}

// The switches that stand in the room and in the request under one name.
struct Setting {
  FormChoice* (PersonalRoomSettingsModel::*field)();
  bool data::MeetingDetails::*held;
  void (*send)(data::MeetingUpdateRequest& request, bool on);
};
template <auto Member>
void send(data::MeetingUpdateRequest& request, bool on) {
  request.*Member = on;
}
using Model = PersonalRoomSettingsModel;
using Room = data::MeetingDetails;
using Request = data::MeetingUpdateRequest;
constexpr Setting settings[] = {
    {&Model::waitingRoom, &Room::waitingRoomEnabled, send<&Request::waitingRoomEnabled>},
    {&Model::dialIn, &Room::dialInEnabled, send<&Request::dialInEnabled>},
    {&Model::joinBeforeHost, &Room::joinBeforeHost, send<&Request::joinBeforeHost>},
    {&Model::muteOnEntry, &Room::muteOnEntry, send<&Request::muteOnEntry>},
    {&Model::hostVideo, &Room::hostVideoOn, send<&Request::hostVideoOn>},
    {&Model::participantVideo, &Room::participantVideoOn, send<&Request::participantVideoOn>},
    {&Model::allowRename, &Room::allowParticipantRename, send<&Request::allowParticipantRename>},
    {&Model::autoRecord, &Room::autoRecord, send<&Request::autoRecord>},
    {&Model::participantShare, &Room::participantScreenShareOn,
     send<&Request::participantScreenShareOn>},
};

}  // namespace

PersonalRoomSettingsModel::PersonalRoomSettingsModel()
    : number_(wrongNumber), passcode_([this](const QString& text) -> Message {
        const bool tooShort =
            usesPasscode_.as<bool>() && !keepsSecretPasscode() && text.trimmed().size() < 4;
        return tooShort ? &Texts::meeting_passwordMinChars : nullptr;
      }) {}

void PersonalRoomSettingsModel::start() {
  const auto again = [this](const auto&) { Q_EMIT changed(); };
  follow(providers::waitingRoomUiEnabledProvider, again);
  follow(providers::planAllowsDialInProvider, again);
  follow(providers::dialInNumbersProvider, again);
  follow(providers::canRecordProvider, again);
  follow(providers::planAllowsLocalRecordingProvider, again);
  // What another page has loaded may be old.
  if (container().read(providers::personalRoomProvider).hasData()) reload();
  follow(providers::personalRoomProvider, [this](const auto& value) {
    const auto room = value.data().value_or(std::nullopt);
    // What is typed is not replaced by what comes later.
    if (room && !held_ && !value.isLoading()) fill(*room);
    unavailable_ = !held_ && !value.isLoading();
    Q_EMIT changed();
  });
}

void PersonalRoomSettingsModel::reload() {
  container().invalidate(providers::personalRoomProvider);
}

void PersonalRoomSettingsModel::fill(const data::MeetingModel& room) {
  held_ = std::make_shared<data::MeetingModel>(room);
  number_.setText(room.meetingUuid);
  usesPasscode_.setValue(room.isPasswordProtected);
  passcode_.setText(room.meetingPassword.value_or(QString()));
  for (const auto& setting : settings) (this->*setting.field)()->setValue(room.*setting.held);
  participantChat_.setValue(providers::participantsChat(room));
  const bool local = room.recordingLocation.compare(u"LOCAL"_s, Qt::CaseInsensitive) == 0;
  recordingLocation_.setValue(local ? u"LOCAL"_s : u"CLOUD"_s);
  keepDraft();
}

bool PersonalRoomSettingsModel::hasSecretPasscode() const {
  // A save that failed may have taken it away.
  return held_ && held_->isPasswordProtected && !held_->meetingPassword && !usesPasscode_.touched();
}
bool PersonalRoomSettingsModel::keepsSecretPasscode() const {
  return hasSecretPasscode() && passcode_.trimmed().isEmpty();
}

bool PersonalRoomSettingsModel::offersWaitingRoom() const {
  return container().read(providers::waitingRoomUiEnabledProvider);
}
// A room that has it already keeps its switch, whatever the plan says by now.
bool PersonalRoomSettingsModel::offersDialIn() const {
  return !container().read(providers::dialInNumbersProvider).isEmpty() &&
         ((held_ && held_->dialInEnabled) || container().read(providers::planAllowsDialInProvider));
}
bool PersonalRoomSettingsModel::offersRecordingLocation() const {
  return container().read(providers::canRecordProvider) &&
         container().read(providers::planAllowsLocalRecordingProvider);
}

providers::PersonalRoomChange PersonalRoomSettingsModel::change() {
  // What nobody has touched stays as it is.
  QList<std::function<void(Request&)>> touched;
  for (const auto& setting : settings)
    if (const auto& choice = *(this->*setting.field)(); choice.touched())
      touched += [send = setting.send, on = choice.as<bool>()](Request& room) { send(room, on); };
  if (recordingLocation_.touched())
    touched += [place = recordingLocation_.as<QString>()](Request& room) {
      room.recordingLocation = place;
    };
  const bool on = usesPasscode_.as<bool>();
  if (usesPasscode_.touched() || (on && passcode_.touched()))
    touched += [on, passcode = kit::usualDigits(passcode_.trimmed())](Request& room) {
      room.isPasswordProtected = on;
      room.meetingPassword = on && !passcode.isEmpty() ? std::optional(passcode) : std::nullopt;
    };
  const auto settings = [touched](const Room& now) {
    auto room = Request::of(now);
    for (const auto& change : touched) change(room);
    return room;
  };
  return {.meetingId = digitsOf(number_.text()),
          .settings = settings,
          .participantsChat = participantChat_.as<bool>()};
}

void PersonalRoomSettingsModel::save() {
  if (!held_) return;
  submit(
      {{&number_, "meetingId"}, {&passcode_, "meetingPassword"}},
      [this] { return providers::changePersonalRoom(container(), held_, change()); },
      [] { showAppToast(l10n::texts().pmi_settingsSaved()); });
}

}  // namespace ui
