#include "providers/meetings/meeting_lookup.h"

#include "data/failure.h"
#include "kit/log.h"
#include "providers/meetings/meeting_actions.h"

using namespace Qt::StringLiterals;

namespace providers {
namespace {

using Actions = std::shared_ptr<MeetingActions>;
using Search = kit::Task<data::MeetingModel> (MeetingActions::*)(QString);

kit::Task<MeetingLookup> searchOnce(Actions actions, Search search, QString id) {
  MeetingLookup result;
  try {
    result.meeting = co_await ((*actions).*search)(id);
  } catch (const data::Unavailable&) {
    kit::logWarning(u"[join] no answer about the meeting: "_s + kit::currentErrorText());
    result.failure = LookupFailure::noAnswer;
  } catch (const std::exception&) {
    kit::logInfo(u"[join] no such meeting: "_s + kit::currentErrorText());
  }
  if (result.meeting && result.meeting->status == data::MeetingStatus::cancelled)
    result = {{}, LookupFailure::cancelled};
  co_return result;
}

kit::Task<MeetingLookup> search(Actions actions, QString id) {
  auto result = co_await searchOnce(actions, &MeetingActions::validateJoinToken, id);
  if (!result.meeting && result.failure == LookupFailure::notFound)
    result = co_await searchOnce(actions, &MeetingActions::validateMeetingLink, id);
  co_return result;
}

}  // namespace

kit::Task<MeetingLookup> lookUpMeeting(const kit::state::Reader& values, QString id) {
  return search(values.read(meetingActionsProvider), id);
}

}  // namespace providers
