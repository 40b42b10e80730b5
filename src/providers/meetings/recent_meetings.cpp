#include "providers/meetings/recent_meetings.h"

#include "kit/tasks.h"
#include "storage/storage_service.h"

using namespace Qt::StringLiterals;

namespace providers {

using Remembered = QList<data::RecentMeeting>;

RecentMeetingsNotifier::Value RecentMeetingsNotifier::build() {
  kit::spawn(load(), u"[meetings] reading the recent ones"_s);
  return {};
}

kit::Task<> RecentMeetingsNotifier::load() {
  const auto kept = self();
  // The first value is in place by then.
  co_await kit::nextTurn();
  if (!alive()) co_return;
  const auto storage = ref().read(services::storageServiceProvider);
  std::optional<Value> next;
  try {
    next = Value::ofData(co_await storage->getRecentMeetings());
  } catch (...) {
    next = Value::ofError(std::current_exception(), state());
  }
  if (alive()) setState(*next);
}

kit::Task<> RecentMeetingsNotifier::add(data::RecentMeeting meeting) {
  const auto kept = self();
  const auto storage = ref().read(services::storageServiceProvider);
  co_await storage->addRecentMeeting(meeting);
  const Remembered meetings = co_await storage->getRecentMeetings();
  if (alive()) setState(Value::ofData(meetings));
}

kit::Task<> RecentMeetingsNotifier::clear() {
  const auto kept = self();
  const auto storage = ref().read(services::storageServiceProvider);
  co_await storage->clearRecentMeetings();
  if (alive()) setState(Value::ofData(Remembered()));
}

const kit::NotifierProvider<RecentMeetingsNotifier> recentMeetingsNotifierProvider{
    "recentMeetings"};

}  // namespace providers
