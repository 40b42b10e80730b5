#include "saving_meeting.h"

#include "core/errors/error_texts.h"
#include "data/failure.h"
#include "data/repositories/meeting_repository.h"
#include "providers/account/auth_notifier.h"
#include "providers/meetings/meeting_details.h"
#include "providers/meetings/meetings_changed.h"
#include "ui/invite/inviting.h"

using namespace Qt::StringLiterals;

namespace ui {
namespace {

kit::Task<QString> invitationNote(kit::Container& values, QString account, QStringList emails,
                                  QString meetingUuid) {
  try {
    co_await invite(values, account, emails, meetingUuid);
  } catch (const std::exception& error) {
    const auto texts = l10n::texts();
    co_return texts.meeting_invitationsFailed(core::apiErrorText(texts, error));
  }
  co_return l10n::texts().meeting_invitationsSent(static_cast<int>(emails.size()));
}

// Removes them one by one, and names those who are still there.
kit::Task<QStringList> removalNotes(kit::Container& values, QString meetingUuid,
                                    QList<data::ParticipantResponse> people) {
  const auto repository = values.read(data::meetingRepositoryProvider);
  QStringList notes;
  for (const auto& person : people) {
    try {
      co_await repository->removeParticipant(meetingUuid, QString::number(person.id));
    } catch (const std::exception& error) {
      notes += person.participantEmail.value_or(QString()) + u": "_s +
               core::apiErrorText(l10n::texts(), error);
    }
  }
  co_return notes;
}

}  // namespace

kit::Task<SavedMeeting> createMeeting(kit::Container& values, data::MeetingCreateRequest request,
                                      providers::MeetingTry tries, QStringList invitees,
                                      bool withoutChat) {
  const QString account = values.read(providers::accountIdProvider);
  const auto actions = values.read(providers::meetingActionsProvider);
  SavedMeeting saved;
  saved.created = co_await actions->createMeeting(request, tries);
  // The answer may leave it out.
  if (!saved.created->meetingPassword) saved.created->meetingPassword = request.meetingPassword;
  const QString meetingUuid = saved.created->meetingUuid;
  if (!invitees.isEmpty())
    saved.notes += co_await invitationNote(values, account, invitees, meetingUuid);
  if (withoutChat) {
    try {
      const auto repository = values.read(data::meetingRepositoryProvider);
      co_await repository->setChatPermission(meetingUuid, u"NO_ONE"_s);
    } catch (const std::exception& error) {
      saved.notes += core::apiErrorText(l10n::texts(), error);
    }
  }
  co_return saved;
}

kit::Task<SavedMeeting> changeMeeting(kit::Container& values, QString meetingUuid,
                                      data::MeetingChange change, InvitedChange people) {
  const QString account = values.read(providers::accountIdProvider);
  const auto left = uninvited(values, meetingUuid);
  const auto details = providers::meetingDetailsNotifierProvider(meetingUuid);
  const auto kept = values.keep(details);
  const auto holder = values.holder(details);
  if (!co_await holder->updateMeeting(std::move(change))) {
    // Without an answer the service may have taken it nevertheless: the lists tell.
    providers::tellMeetingsChanged(values);
    if (const auto refusal = values.read(details).error()) std::rethrow_exception(refusal);
    throw data::Failure(l10n::texts().meeting_updateFailed());
  }

  QStringList added, wanted;
  for (const auto& email : people.wanted) wanted += email.toLower();
  wanted.removeDuplicates();
  QSet<QString> known;
  QList<data::ParticipantResponse> gone;
  for (const auto& person : people.before) {
    const QString email = person.participantEmail.value_or(QString()).toLower();
    if (email.isEmpty()) continue;
    known += email;
    if (!wanted.contains(email)) gone += person;
  }
  for (const auto& email : wanted)
    if (!known.contains(email)) added += email;

  if (people.hadUninvited) values.set(left, {});
  SavedMeeting saved;
  saved.notes = co_await removalNotes(values, meetingUuid, gone);
  if (!added.isEmpty()) saved.notes += co_await invitationNote(values, account, added, meetingUuid);
  if (!gone.isEmpty()) providers::tellMeetingsChanged(values);
  if (!added.isEmpty() || !gone.isEmpty()) co_await holder->loadMeetingDetails();
  co_return saved;
}

}  // namespace ui
