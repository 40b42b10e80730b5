// Somebody who is in meetings all day: nothing of the earlier ones may stay.
#include <filesystem>

#include "providers_room/person.h"

using namespace room_test;

namespace {

int countOf(const char* folder) {
  using Entries = std::filesystem::directory_iterator;
  return static_cast<int>(std::distance(Entries(folder), Entries()));
}

void meetOften(int times) {
  if (const auto reason = whyNoMedia(); !reason.empty()) GTEST_SKIP() << reason;
  Standin service;
  Person host, guest;
  host.signIn(u"demo@example.com"_s);
  const QString meeting = host.meetingNamed(u"Product sync"_s);
  host.join(meeting, u"Ada"_s, true);

  const auto meet = [&](int count) {
    for (int i = 0; i < count; ++i) {
      guest.join(meeting, u"Ben"_s, true);
      ASSERT_TRUE(waitUntil([&] {
        const auto* const sound = guest.offered(host, Source::microphone);
        return sound && sound->track;
      }));
      await(guest.session->disconnect());
    }
  };
  const auto settled = [] {
    waitUntil([] { return false; }, 1500ms);
    return std::pair(countOf("/proc/self/task"), countOf("/proc/self/fd"));
  };
  meet(3);
  const auto [threads, files] = settled();
  meet(times);
  const auto [threadsAfter, filesAfter] = settled();
  EXPECT_LE(threadsAfter, threads + 1);
  EXPECT_LE(filesAfter, files + 2);
}

TEST(ManyMeetings, LeaveNoThreadOrFileBehind) { meetOften(10); }
TEST(ManyMeetings, DISABLED_LeaveNoThreadOrFileBehindInALongDay) { meetOften(100); }

}  // namespace
