#include "providers/meetings/previous_sessions.h"

#include "data/repositories/meeting_repository.h"
#include "providers/meetings/meeting_list.h"

namespace providers {
namespace {

// Changes whenever the meetings have come, not when they are asked for. They may look the same
// although a session has ended.
const kit::Provider<int> readsProvider{"readsOfMeetings",
                                       [](kit::Ref ref) {
                                         ref.watch(meetingListNotifierProvider);
                                         return ref.watch(meetingListReadsProvider);
                                       },
                                       kit::Keep::whileUsed};

}  // namespace

const kit::Cell<int> previousLimitProvider{"previousLimit", previousSessionsStep};

const kit::AsyncProvider<QList<data::MeetingModel>> previousSessionsProvider{
    "previousSessions",
    [](kit::Ref ref) -> kit::Task<QList<data::MeetingModel>> {
      ref.watch(readsProvider);
      const int limit = ref.watch(previousLimitProvider);
      return ref.read(data::meetingRepositoryProvider)->getPreviousSessions(limit);
    },
    kit::Keep::whileUsed};

}  // namespace providers
