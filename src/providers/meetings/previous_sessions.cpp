#include "providers/meetings/previous_sessions.h"

#include "data/repositories/meeting_repository.h"
#include "providers/meetings/meeting_list.h"

namespace providers {
namespace {

// Changes only with the meetings, not whenever they are asked for.
const kit::Provider<std::optional<QList<data::MeetingModel>>> listedMeetingsProvider{
    "listedMeetings",
    [](kit::Ref ref) { return ref.watch(meetingListNotifierProvider).data(); },
    kit::Keep::whileUsed};

}  // namespace

const kit::Cell<int> previousLimitProvider{"previousLimit", previousSessionsStep};

const kit::AsyncProvider<QList<data::MeetingModel>> previousSessionsProvider{
    "previousSessions",
    [](kit::Ref ref) -> kit::Task<QList<data::MeetingModel>> {
      ref.watch(listedMeetingsProvider);
      const int limit = ref.watch(previousLimitProvider);
      return ref.read(data::meetingRepositoryProvider)->getPreviousSessions(limit);
    },
    kit::Keep::whileUsed};

}  // namespace providers
