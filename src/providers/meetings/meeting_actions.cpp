#include "providers/meetings/meeting_actions.h"

#include "data/repositories/meeting_repository.h"
#include "providers/account/auth_notifier.h"
#include "providers/meetings/meetings_changed.h"

namespace providers {
namespace {

using Response = kit::Task<data::MeetingResponse>;

constexpr kit::Duration oneSecond = std::chrono::seconds(1);  // the service writes down no less

kit::Task<data::MeetingModel> found(Response call) {
  const auto response = co_await call;
  co_return data::MeetingModel::fromResponse(response);
}

kit::Task<data::MeetingModel> changed(kit::Ref ref, Response call) {
  const auto response = co_await call;
  if (ref.alive()) tellMeetingsChanged(ref);
  co_return data::MeetingModel::fromResponse(response);
}

kit::Task<std::optional<data::MeetingModel>> created(kit::Ref ref,
                                                     kit::Task<QList<data::MeetingResponse>> call,
                                                     data::MeetingCreateRequest request,
                                                     kit::Instant since) {
  const auto meetings = co_await call;
  if (!ref.alive()) co_return std::nullopt;
  const auto user = ref.read(authNotifierProvider).user();
  for (const auto& response : meetings) {
    const auto meeting = data::MeetingModel::fromResponse(response);
    const bool isOpen = meeting.status == data::MeetingStatus::scheduled ||
                        meeting.status == data::MeetingStatus::started;
    const auto delay = meeting.scheduledStartTime - request.scheduledStartTime;
    // When an instant one begins the service may say itself.
    const bool isThen = request.instant || std::chrono::abs(delay) < oneSecond;
    if (!user || !meeting.isHost(user->id) || !isOpen || !isThen ||
        meeting.title != request.title || !meeting.createdAt || meeting.createdAt->isBefore(since))
      continue;
    tellMeetingsChanged(ref);
    co_return meeting;
  }
  co_return std::nullopt;
}

// Lists show how many are invited.
kit::Task<QString> invited(kit::Ref ref, kit::Task<QString> call) {
  const QString words = co_await call;
  if (ref.alive()) tellMeetingsChanged(ref);
  co_return words;
}

}  // namespace

const kit::Provider<std::shared_ptr<MeetingActions>> meetingActionsProvider{
    "meetingActions",
    [](kit::Ref ref) { return std::make_shared<MeetingActions>(std::move(ref)); }};

kit::Task<data::MeetingModel> MeetingActions::createMeeting(data::MeetingCreateRequest request) {
  return changed(ref_, ref_.read(data::meetingRepositoryProvider)->createMeeting(request));
}

kit::Task<std::optional<data::MeetingModel>> MeetingActions::findCreated(
    data::MeetingCreateRequest request, kit::Instant since) {
  return created(ref_, ref_.read(data::meetingRepositoryProvider)->getMeetings(),
                 std::move(request), since - 2 * oneSecond);
}

kit::Task<data::MeetingModel> MeetingActions::startMeeting(QString meetingUuid) {
  return changed(ref_, ref_.read(data::meetingRepositoryProvider)->startMeeting(meetingUuid));
}

kit::Task<data::MeetingModel> MeetingActions::startPersonalMeeting() {
  return changed(ref_, ref_.read(data::meetingRepositoryProvider)->startPersonalMeeting());
}

kit::Task<data::MeetingModel> MeetingActions::validateJoinToken(QString tokenOrId) {
  return found(ref_.read(data::meetingRepositoryProvider)->validateJoinToken(tokenOrId));
}

kit::Task<data::MeetingModel> MeetingActions::validateMeetingLink(QString linkOrId) {
  return found(ref_.read(data::meetingRepositoryProvider)->validateMeetingLink(linkOrId));
}

kit::Task<QString> MeetingActions::sendInvitations(QStringList emails, QString meetingUuid) {
  return invited(ref_,
                 ref_.read(data::meetingRepositoryProvider)->sendInvitations(meetingUuid, emails));
}

}  // namespace providers
