#include "providers/meetings/meeting_actions.h"

#include "data/repositories/meeting_repository.h"
#include "providers/meetings/meetings_changed.h"

namespace providers {
namespace {

using Response = kit::Task<data::MeetingResponse>;

kit::Task<data::MeetingModel> found(Response call) {
  const auto response = co_await call;
  co_return data::MeetingModel::fromResponse(response);
}

kit::Task<data::MeetingModel> changed(kit::Ref ref, Response call) {
  const auto response = co_await call;
  if (ref.alive()) tellMeetingsChanged(ref);
  co_return data::MeetingModel::fromResponse(response);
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
