#include "providers/meetings/recent_meetings.h"

#include "providers/account/auth_notifier.h"
#include "storage/storage_service.h"

namespace providers {

RecentMeetingsNotifier::Value RecentMeetingsNotifier::build() {
  const auto storage = ref().read(services::storageServiceProvider);
  return Value::ofData(storage->getRecentMeetings(ref().watch(accountIdProvider)));
}

void RecentMeetingsNotifier::add(data::RecentMeeting meeting) {
  const QString account = ref().read(accountIdProvider);
  if (!account.isEmpty()) meeting.accountId = account;
  ref().read(services::storageServiceProvider)->addRecentMeeting(std::move(meeting));
  setState(build());
}

void RecentMeetingsNotifier::clear() {
  ref().read(services::storageServiceProvider)->clearRecentMeetings(ref().read(accountIdProvider));
  setState(build());
}

const kit::NotifierProvider<RecentMeetingsNotifier> recentMeetingsNotifierProvider{
    "recentMeetings"};

}  // namespace providers
