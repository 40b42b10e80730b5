#include "ui/personal_room/personal_room_model.h"

#include "kit/state/basics.h"
#include "l10n/localization.h"
#include "providers/account/auth_notifier.h"
#include "providers/account/user_settings.h"
#include "providers/app/server_config_provider.h"
#include "ui/meeting_share/phone_pin.h"
#include "ui/personal_room/personal_room_settings.h"

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace ui {
namespace {

QVariant line(const QString& text, bool on) {
  return QVariantMap{{u"text"_s, text}, {u"on"_s, on}};
}

}  // namespace

void PersonalRoomModel::start() {
  follow(providers::personalRoomProvider, [this](const auto& value) { take(value); });
  const auto again = [this](const auto&) { Q_EMIT changed(); };
  follow(providers::dialInNumbersProvider, again);
  follow(providers::userSettingsProvider, again);
}

void PersonalRoomModel::take(const kit::AsyncValue<providers::PersonalRoom>& value) {
  room_ = value.data().value_or(std::nullopt);
  loading_ = value.isLoading() && !room_;
  watchDoor(room().status == data::MeetingStatus::started);
  Q_EMIT changed();
}

void PersonalRoomModel::watchDoor(bool open) {
  if (std::exchange(watching_, open) == open) return;
  if (!open) {
    looking_.cancel();
    roster_.cancel();
    occupied_ = false;
    return;
  }
  // What was heard last stays while it is asked again.
  roster_ = container().subscribe(
      providers::personalRoomRosterProvider,
      [this](const auto*, const auto& people) {
        const bool now = people.hasData() && !people.data()->isEmpty();
        if (std::exchange(occupied_, now) != now) Q_EMIT changed();
      },
      kit::Fire::atOnceToo);
  looking_ = container().read(kit::clockProvider)->every(10s, [this] {
    container().invalidate(providers::personalRoomRosterProvider);
  });
}

const data::MeetingModel& PersonalRoomModel::room() const {
  static const data::MeetingModel none;
  return room_ ? *room_ : none;
}

QString PersonalRoomModel::number() const {
  const auto user = container().read(providers::authNotifierProvider).user();
  return user ? user->formattedPmi() : room().meetingUuid;
}

Invitation PersonalRoomModel::invitation() const {
  return invitationTo(room(), container().read(providers::dialInNumbersProvider));
}

QString PersonalRoomModel::waitingRoom() const {
  if (!room().waitingRoomEnabled) return {};
  const auto settings = container().read(providers::userSettingsProvider).data();
  const auto texts = l10n::texts();
  return settings && settings->waitingRoomScope == u"EXTERNAL_ONLY"
             ? texts.pmi_waitingRoomExternal()
             : texts.pmi_waitingRoomEveryone();
}

QVariantList PersonalRoomModel::video() const {
  const auto texts = l10n::texts();
  return {line(texts.pmi_host(), room().hostVideoOn),
          line(texts.pmi_participant(), room().participantVideoOn)};
}

QVariantList PersonalRoomModel::permissions() const {
  const auto texts = l10n::texts();
  return {line(texts.pmi_joinBeforeHost(), room().joinBeforeHost),
          line(texts.pmi_muteOnEntry(), room().muteOnEntry),
          line(texts.pmi_allowRename(), room().allowParticipantRename),
          line(texts.pmi_participantChat(), providers::participantsChat(room())),
          line(texts.pmi_autoRecord(), room().autoRecord)};
}

QString PersonalRoomModel::screenSharing() const {
  const auto texts = l10n::texts();
  return room().participantScreenShareOn ? texts.pmi_shareEveryone() : texts.pmi_shareHostOnly();
}

void PersonalRoomModel::reload() { container().invalidate(providers::personalRoomProvider); }

void PersonalRoomModel::openSettings() {
  // The room is loaded anew by whoever changes it.
  showPersonalRoomSettings(container()).detach();
}

void PersonalRoomModel::renewPhonePin() {
  kit::spawn(renewPin(), u"[home] replacing the phone PIN"_s);
}

kit::Task<> PersonalRoomModel::renewPin() {
  const auto open = life();
  const bool renewed = co_await confirmAndRegenerateDialInPin(container(), room());
  if (open && renewed) reload();
}

}  // namespace ui
