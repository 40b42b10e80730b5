#include "providers/meetings/meeting_actions.h"

#include "core/utils/server_time.h"
#include "data/repositories/meeting_repository.h"
#include "kit/state/basics.h"
#include "providers/account/auth_notifier.h"
#include "providers/meetings/lost_answers.h"
#include "providers/meetings/meeting_list.h"
#include "providers/meetings/meetings_changed.h"

namespace providers {
namespace {

using Response = kit::Task<data::MeetingResponse>;

constexpr kit::Duration oneSecond = std::chrono::seconds(1);  // the service writes down no less
// What was made later than this after it was sent, somebody made by hand elsewhere.
constexpr kit::Duration longestMaking = std::chrono::seconds(45);

kit::Task<data::MeetingModel> found(Response call) {
  const auto response = co_await call;
  co_return data::MeetingModel::fromResponse(response);
}

// Without an answer the service may have done it nevertheless: the lists tell.
kit::Task<data::MeetingModel> changed(kit::Ref ref, Response call) {
  const auto told = qScopeGuard([&] {
    if (ref.alive()) tellMeetingsChanged(ref);
  });
  const auto response = co_await call;
  co_return data::MeetingModel::fromResponse(response);
}

QSet<QString> idsOf(const auto& meetings) {
  QSet<QString> ids;
  for (const auto& meeting : meetings) ids += meeting.meetingUuid;
  return ids;
}

// What the service has made of it, although no answer told so.
std::optional<data::MeetingModel> madeOf(const SentMeeting& sent,
                                         const QList<data::MeetingResponse>& meetings,
                                         const data::UserModel& user) {
  const auto& request = sent.request;
  for (const auto& response : meetings) {
    auto meeting = data::MeetingModel::fromResponse(response);
    const bool isOpen = meeting.status == data::MeetingStatus::scheduled ||
                        meeting.status == data::MeetingStatus::started;
    const auto delay = meeting.scheduledStartTime - request.scheduledStartTime;
    // When an instant one begins the service may say itself.
    const bool isThen = request.instant || std::chrono::abs(delay) < oneSecond;
    const bool isNew = meeting.createdAt
                           ? !meeting.createdAt->isBefore(sent.at - 2 * oneSecond)
                           : sent.others && !sent.others->contains(meeting.meetingUuid);
    if (meeting.isHost(user.id) && isOpen && isThen && isNew && meeting.title == request.title)
      return meeting;
  }
  return std::nullopt;
}

kit::Task<data::MeetingModel> createdOnce(kit::Ref ref, data::MeetingCreateRequest request,
                                          MeetingTry tries) {
  const auto repository = ref.read(data::meetingRepositoryProvider);
  const auto clock = ref.read(kit::clockProvider);
  const auto user = ref.read(authNotifierProvider).user();
  std::optional<QSet<QString>> others;
  if (const auto before = tries.last(); before && user) {
    const auto meetings = co_await repository->getMeetings();
    others = idsOf(meetings);
    if (auto made = madeOf(*before, meetings, *user)) {
      // Without its date it may be another: it does for the very same wish, and is left alone.
      const bool isSure = made->createdAt && made->createdAt->isBefore(before->at + longestMaking);
      const bool isWanted = request == before->request || (request.instant && isSure);
      // One that is held, or to which somebody is invited, is in use by now.
      const bool isUnused =
          made->status == data::MeetingStatus::scheduled && made->invitedCount == 0;
      // Not all of a meeting can be changed.
      if (!isWanted && isSure && isUnused) co_await repository->deleteMeeting(made->meetingUuid);
      if (ref.alive()) tellMeetingsChanged(ref);
      if (isWanted) co_return std::move(*made);
    }
  } else if (const auto known = ref.read(meetingListNotifierProvider).data()) {
    others = idsOf(*known);
  }
  const SentMeeting sent{request, core::serverNow(*clock), others};
  co_return co_await changed(ref, tries.track(sent, repository->createMeeting(request)));
}

using Repository = std::shared_ptr<data::MeetingRepository>;

kit::Task<QStringList> withoutInvitation(Repository repository, QString meetingUuid,
                                         QStringList emails) {
  const auto people = co_await repository->getParticipants(meetingUuid);
  for (const auto& person : people)
    if (person.participantEmail)
      emails.removeIf([&](const QString& email) {
        return email.compare(*person.participantEmail, Qt::CaseInsensitive) == 0;
      });
  co_return emails;
}

// The list of the invited tells what became of a call without an answer: of an earlier one, whose
// people get no second letter, and of this one.
kit::Task<> invited(kit::Ref ref, QString meetingUuid, QStringList emails) {
  const auto repository = ref.read(data::meetingRepositoryProvider);
  emails = co_await withoutInvitation(repository, meetingUuid, emails);
  std::exception_ptr failure;
  try {
    if (!emails.isEmpty()) co_await repository->sendInvitations(meetingUuid, emails);
  } catch (...) {
    failure = std::current_exception();
  }
  if (failure && !core::isRefusal(failure)) {
    const auto left = co_await withoutInvitation(repository, meetingUuid, emails);
    if (left.isEmpty()) failure = nullptr;
  }
  if (failure) std::rethrow_exception(failure);
  // Lists show how many are invited.
  if (ref.alive()) tellMeetingsChanged(ref);
}

}  // namespace

const kit::Provider<std::shared_ptr<MeetingActions>> meetingActionsProvider{
    "meetingActions",
    [](kit::Ref ref) { return std::make_shared<MeetingActions>(std::move(ref)); }};

kit::Task<data::MeetingModel> MeetingActions::createMeeting(data::MeetingCreateRequest request,
                                                            MeetingTry tries) {
  return createdOnce(ref_, std::move(request), std::move(tries));
}

kit::Task<data::MeetingModel> MeetingActions::startMeeting(QString meetingUuid) {
  const auto repository = ref_.read(data::meetingRepositoryProvider);
  return changed(ref_,
                 startedOrEnded(ref_, meetingUuid, true, repository->startMeeting(meetingUuid)));
}

kit::Task<data::MeetingModel> MeetingActions::startPersonalMeeting() {
  const auto repository = ref_.read(data::meetingRepositoryProvider);
  const auto user = ref_.read(authNotifierProvider).user();
  const QString room = user ? user->personalMeetingId.value_or(QString()) : QString();
  return changed(ref_, startedOrEnded(ref_, room, true, repository->startPersonalMeeting()));
}

kit::Task<data::MeetingModel> MeetingActions::validateJoinToken(QString tokenOrId) {
  return found(ref_.read(data::meetingRepositoryProvider)->validateJoinToken(tokenOrId));
}

kit::Task<data::MeetingModel> MeetingActions::validateMeetingLink(QString linkOrId) {
  return found(ref_.read(data::meetingRepositoryProvider)->validateMeetingLink(linkOrId));
}

kit::Task<> MeetingActions::sendInvitations(QStringList emails, QString meetingUuid) {
  return invited(ref_, std::move(meetingUuid), std::move(emails));
}

}  // namespace providers
