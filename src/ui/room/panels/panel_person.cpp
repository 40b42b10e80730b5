#include "panel_person.h"

#include "core/utils/avatar_utils.h"
#include "l10n/localization.h"
#include "providers/rights/person_facts.h"
#include "ui/room/layout/person.h"

using namespace Qt::StringLiterals;
using media::TrackSource;
using providers::hasRole;

namespace ui {
namespace {

using enum ParticipantMediaAction;
using Texts = l10n::AppLocalizations;

providers::DeviceButton deviceOf(const media::Participant& person, TrackSource source,
                                 const PanelContext& context) {
  if (person.isLocal) return source == TrackSource::camera ? context.camera : context.microphone;
  return {.on = room_layout::sends(person, source), .allowed = person.permissions.allows(source)};
}

ParticipantMediaAction actionFor(const media::Participant& person, TrackSource source,
                                 const PanelContext& context) {
  const auto device = deviceOf(person, source, context);
  if (person.isLocal) return device.allowed ? toggleSelf : none;
  if (!context.actsAsHost) return none;
  return device.on ? turnOff : device.allowed ? requestOn : none;
}

struct Tips {
  QString (Texts::*own)() const;
  QString (Texts::*ownOff)() const;
  QString (Texts::*turnOff)() const;
  QString (Texts::*requestOn)() const;
};
constexpr Tips microphoneTips{&Texts::room_tileMuteMyAudio, &Texts::room_tileUnmuteMyAudio,
                              &Texts::room_tileMute, &Texts::room_tileAskToUnmute};
constexpr Tips cameraTips{&Texts::room_tileStopVideo, &Texts::room_tileStartVideo,
                          &Texts::room_tileStopVideo, &Texts::room_tileAskToStartVideo};

QString tipFor(ParticipantMediaAction action, bool on, const Tips& tips) {
  const auto text = action == toggleSelf  ? on ? tips.own : tips.ownOff
                    : action == turnOff   ? tips.turnOff
                    : action == requestOn ? tips.requestOn
                                          : nullptr;
  return text ? (l10n::texts().*text)() : QString();
}

QString badgeOf(const media::Participant& person, const PanelContext& context) {
  if (hasRole(person, u"host"_s)) return l10n::texts().report_colHost();
  const bool helps = hasRole(person, u"cohost"_s) || context.coHosts.contains(person.identity);
  return helps ? l10n::texts().room_coHostBadge() : QString();
}

}  // namespace

PanelPerson describePerson(const media::Participant& person, const PanelContext& context) {
  const QString known = room_layout::displayNameOf(person);
  const QString name = known.isEmpty() ? l10n::texts().room_participant() : known;
  PanelPerson row{.sid = person.sid,
                  .identity = person.identity,
                  .name = person.isLocal ? l10n::texts().room_youLabel(name) : name,
                  .initials = core::initialsOf(name),
                  .badge = badgeOf(person, context),
                  .isPhone = person.isPhone(),
                  .speaking = providers::showAsSpeaking(person),
                  .sharing = context.sharers.contains(person.identity),
                  .handRaised = context.raisedHands.contains(person.identity) ||
                                (person.isLocal && context.handRaised),
                  .microphoneOn = deviceOf(person, TrackSource::microphone, context).on,
                  .cameraOn = deviceOf(person, TrackSource::camera, context).on,
                  .microphoneAction = actionFor(person, TrackSource::microphone, context),
                  .cameraAction = actionFor(person, TrackSource::camera, context)};
  row.microphoneTip = tipFor(row.microphoneAction, row.microphoneOn, microphoneTips);
  row.cameraTip = tipFor(row.cameraAction, row.cameraOn, cameraTips);
  return row;
}

QList<PanelPeople::Column> panelPersonColumns() {
  const auto of = [](auto member) {
    return [member](const PanelPerson& row) { return QVariant::fromValue(row.*member); };
  };
  return {{"identity", of(&PanelPerson::identity)},
          {"name", of(&PanelPerson::name)},
          {"initials", of(&PanelPerson::initials)},
          {"badge", of(&PanelPerson::badge)},
          {"isPhone", of(&PanelPerson::isPhone)},
          {"speaking", of(&PanelPerson::speaking)},
          {"sharing", of(&PanelPerson::sharing)},
          {"handRaised", of(&PanelPerson::handRaised)},
          {"microphoneOn", of(&PanelPerson::microphoneOn)},
          {"cameraOn", of(&PanelPerson::cameraOn)},
          {"microphoneTip", of(&PanelPerson::microphoneTip)},
          {"cameraTip", of(&PanelPerson::cameraTip)}};
}

}  // namespace ui
