#include "ui/personal_room/personal_room_settings_model.h"

#include <QRegularExpression>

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
  return text.remove(blanks);
}

Message wrongNumber(const QString& text) {
  static const QRegularExpression right(u"^[1-9][0-9]{15}$"_s);
  return right.match(digitsOf(text)).hasMatch() ? nullptr : &Texts::pmi_meetingIdInvalid;
}

// The switches that stand in the room and in the request under one name.
struct Setting {
  FormChoice* (PersonalRoomSettingsModel::*field)();
  bool data::MeetingDetails::*held;
  void (*send)(data::MeetingUpdateRequest& request, const FormChoice& choice);
};
// What may be left out and nobody has touched stays as it is.
template <auto Member>
void send(data::MeetingUpdateRequest& request, const FormChoice& choice) {
  if (std::is_same_v<decltype(request.*Member), bool&> || choice.edited())
    request.*Member = choice.as<bool>();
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
  follow(providers::personalRoomProvider, [this](const auto& value) {
    const auto room = value.data().value_or(std::nullopt);
    // What is typed is not replaced by what comes later.
    if (room && !held_) fill(*room);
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
  return held_ && held_->isPasswordProtected && !held_->meetingPassword;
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
  data::MeetingUpdateRequest request;
  request.title = held_->title.trimmed();
  request.isPasswordProtected = usesPasscode_.as<bool>();
  if (request.isPasswordProtected && !keepsSecretPasscode())
    request.meetingPassword = passcode_.trimmed();
  for (const auto& setting : settings) setting.send(request, *(this->*setting.field)());
  if (recordingLocation_.edited()) request.recordingLocation = recordingLocation_.as<QString>();
  return {.meetingId = digitsOf(number_.text()),
          .settings = std::move(request),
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
