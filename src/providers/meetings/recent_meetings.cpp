#include "providers/meetings/recent_meetings.h"

#include "storage/storage_service.h"

namespace providers {

RecentMeetingsNotifier::Value RecentMeetingsNotifier::build() {
  return Value::ofData(ref().read(services::storageServiceProvider)->getRecentMeetings());
}

void RecentMeetingsNotifier::add(data::RecentMeeting meeting) {
  ref().read(services::storageServiceProvider)->addRecentMeeting(std::move(meeting));
  setState(build());
}

void RecentMeetingsNotifier::clear() {
  ref().read(services::storageServiceProvider)->clearRecentMeetings();
  setState(build());
}

const kit::NotifierProvider<RecentMeetingsNotifier> recentMeetingsNotifierProvider{
    "recentMeetings"};

}  // namespace providers
