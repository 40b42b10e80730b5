#include "absent_people_model.h"

#include "core/utils/avatar_utils.h"
#include "l10n/localization.h"
#include "panel_person.h"
#include "providers/meetings/meeting_details.h"

using namespace Qt::StringLiterals;

namespace ui {
namespace {

using Texts = l10n::AppLocalizations;
using Labels = std::initializer_list<std::pair<QLatin1StringView, QString (Texts::*)() const>>;

const Labels outcomes{{"RINGING"_L1, &Texts::ringStateRinging},
                      {"DECLINED"_L1, &Texts::ringStateDeclined},
                      {"BUSY"_L1, &Texts::ringStateBusy},
                      {"TIMEOUT"_L1, &Texts::ringStateNoAnswer},
                      {"ACCEPTED"_L1, &Texts::ringStateJoined}};
const Labels reasons{{"GUEST"_L1, &Texts::ringCannotRingGuest},
                     {"OPTED_OUT"_L1, &Texts::ringCannotRingOptedOut},
                     {"RINGING"_L1, &Texts::ringStateRinging},
                     {"RATE_LIMITED"_L1, &Texts::ringCannotRingRateLimited}};

QString labelFor(const QString& word, const Labels& labels, const QString& otherwise) {
  for (const auto& [known, text] : labels)
    if (word == known) return (l10n::texts().*text)();
  return otherwise;
}

AbsentPerson describe(const providers::RingCandidate& person, const QString& outcome) {
  const auto texts = l10n::texts();
  const QString name = person.displayName.value_or(QString()).trimmed();
  const QString result = labelFor(outcome, outcomes, {});
  const bool canRing = person.ringable && !person.canonicalId.isEmpty() && outcome != u"RINGING";
  return {.id = person.canonicalId,
          .name = name.isEmpty() ? u"—"_s : name,
          .initials = core::initialsOf(name),
          .status = !result.isEmpty() ? result
                    : canRing         ? QString()
                              : labelFor(person.reason, reasons, texts.ringStateUnreachable()),
          .ringText = !canRing           ? QString()
                      : result.isEmpty() ? texts.ringRing()
                                         : texts.ringRingAgain()};
}

}  // namespace

AbsentPeopleModel::AbsentPeopleModel()
    : people_([](const AbsentPerson& one) { return QVariant(one.id); },
              {{"id", [](const AbsentPerson& one) { return QVariant(one.id); }},
               {"name", [](const AbsentPerson& one) { return QVariant(one.name); }},
               {"initials", [](const AbsentPerson& one) { return QVariant(one.initials); }},
               {"status", [](const AbsentPerson& one) { return QVariant(one.status); }},
               {"ringText", [](const AbsentPerson& one) { return QVariant(one.ringText); }}}) {}

void AbsentPeopleModel::start() {
  follow(providers::meetingDetailsNotifierProvider(meetingId_), [this](const auto& details) {
    const auto meeting = meetingOf(details);
    const bool rings = meeting && meeting->ringAtStart && meeting->invitedCount > 0;
    if (!rings) rings_.cancel();
    if (rings && !canRing_)
      rings_ = container().subscribe(providers::ringHostProvider(meetingId_),
                                     [this](const auto*, const auto&) { look(); });
    canRing_ = rings;
    look();
  });
}

void AbsentPeopleModel::look() {
  QList<AbsentPerson> rows;
  int ringable = 0;
  if (canRing_) {
    const auto ring = container().read(providers::ringHostProvider(meetingId_));
    for (const auto& person : ring.candidates) {
      rows += describe(person, ring.states.value(person.canonicalId));
      ringable += person.ringable;
    }
  }
  people_.setRows(rows);
  canRingAll_ = ringable > 1;
  Q_EMIT changed();
}

void AbsentPeopleModel::ring(const QString& id) {
  container().holder(providers::ringHostProvider(meetingId_))->ring(id).detach();
}

void AbsentPeopleModel::ringAll() {
  container().holder(providers::ringHostProvider(meetingId_))->ringAll().detach();
}

}  // namespace ui
