#include "ui/invite/invited_people_model.h"

#include "core/errors/error_texts.h"
#include "kit/tasks.h"
#include "providers/account/auth_notifier.h"
#include "ui/invite/contact_picker.h"
#include "ui/invite/inviting.h"
#include "ui/widgets/modals.h"
#include "ui/widgets/toasts.h"

using namespace Qt::StringLiterals;

namespace ui {
namespace {

using data::ParticipantResponse;
using data::ParticipantRole;

QString roleOf(const ParticipantResponse& person) {
  const auto texts = l10n::texts();
  switch (person.participantRole) {
    case ParticipantRole::host:
      return texts.pmi_host();
    case ParticipantRole::moderator:
      return texts.room_coHostBadge();
    default:
      return texts.pmi_participant();
  }
}

QString addressOf(const ParticipantResponse& person) {
  return person.participantEmail.value_or(QString()).trimmed();
}

// Who was invited by an address alone is called by it.
QString labelOf(const ParticipantResponse& person) {
  const QString address = addressOf(person);
  const bool named =
      person.firstName || person.lastName || person.username || person.participantName;
  const QString name = named ? person.fullName().trimmed() : QString();
  return !name.isEmpty() ? name : !address.isEmpty() ? address : person.fullName();
}

}  // namespace

InvitedPeopleModel::InvitedPeopleModel()
    : people_(&ParticipantResponse::id, {{"personId", &ParticipantResponse::id},
                                         {"label", labelOf},
                                         {"address", addressOf},
                                         {"initials", &ParticipantResponse::initials},
                                         {"pictureUrl", &ParticipantResponse::avatarUrl},
                                         {"role", roleOf},
                                         {"leads", [](const auto& one) {
                                            return one.participantRole == ParticipantRole::host;
                                          }}}) {}

void InvitedPeopleModel::start() {
  follow(providers::meetingDetailsNotifierProvider(meetingId_), [this](const auto& details) {
    if (details.hasData()) people_.setRows(details.data()->participants);
  });
}

void InvitedPeopleModel::setBusy(bool busy) {
  busy_ = busy;
  Q_EMIT changed();
}

void InvitedPeopleModel::add() {
  if (!busy_) kit::spawn(pickAndInvite(), u"[meeting] inviting people"_s);
}

QStringList InvitedPeopleModel::notInvited(QStringList addresses) const {
  QSet<QString> known{QString()};
  for (const auto& person : people_.rows()) known += addressOf(person).toLower();
  addresses.removeIf([&](const QString& one) { return known.contains(one.toLower()); });
  return addresses;
}

kit::Task<> InvitedPeopleModel::pickAndInvite() {
  const auto open = life();
  auto& values = container();
  const auto left = uninvited(values, meetingId_);
  const auto picked = co_await showContactPickerSheet(notInvited(values.read(left)));
  if (!open || busy_ || !picked) co_return;
  QStringList addresses;
  for (const auto& person : *picked) addresses += person.email.trimmed();
  addresses = notInvited(addresses);
  values.set(left, {});
  if (addresses.isEmpty()) co_return;
  setBusy(true);
  const auto details = providers::meetingDetailsNotifierProvider(meetingId_);
  const auto kept = values.keep(details);
  QString failure;
  try {
    co_await invite(values, values.read(providers::accountIdProvider), addresses, meetingId_);
  } catch (const std::exception& error) {
    failure = core::apiErrorText(l10n::texts(), error);
  }
  co_await values.holder(details)->loadMeetingDetails();
  showAppToast(failure.isEmpty() ? l10n::texts().meeting_invitationsSent(int(addresses.size()))
                                 : failure);
  if (open) setBusy(false);
}

void InvitedPeopleModel::remove(qint64 personId) {
  for (const auto& person : people_.rows())
    if (person.id == personId && !busy_)
      return kit::spawn(askAndRemove(person), u"[meeting] removing a participant"_s);
}

kit::Task<> InvitedPeopleModel::askAndRemove(ParticipantResponse person) {
  const auto open = life();
  const auto texts = l10n::texts();
  const QString name = labelOf(person);
  const auto answer = co_await kit::arrival(
      showAppConfirm(texts.meeting_removeParticipant(), texts.meeting_removeConfirm(name),
                     texts.commonRemove(), AppModalKind::Destructive));
  if (!open || busy_ || !answer || !answer->value_or(false)) co_return;
  setBusy(true);
  auto& values = container();
  const auto details = providers::meetingDetailsNotifierProvider(meetingId_);
  const auto kept = values.keep(details);
  const bool removed =
      co_await values.holder(details)->removeParticipant(QString::number(person.id));
  const auto error = values.read(details).error();
  showAppToast(removed ? l10n::texts().meeting_participantRemoved(name)
               : error ? core::apiErrorText(l10n::texts(), error)
                       : l10n::texts().home_actionFailed());
  if (open) setBusy(false);
}

}  // namespace ui
