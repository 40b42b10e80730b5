// Somebody who is in meetings all day: nothing of the earlier ones may stay.
#include <malloc.h>

#include <filesystem>

#include "providers/room_session/person.h"

// Only the address sanitizer has it; it does not fill in what the C library would say.
extern "C" __attribute__((weak)) size_t __sanitizer_get_current_allocated_bytes();

using namespace room_test;

namespace {

int countOf(const char* folder) {
  using Entries = std::filesystem::directory_iterator;
  return static_cast<int>(std::distance(Entries(folder), Entries()));
}

struct Traces {
  int threads;
  int files;
  double megabytes;
};

// What was freed does not count, whether the allocator has given it back or not.
double bytesInUse() {
  if (__sanitizer_get_current_allocated_bytes)
    return static_cast<double>(__sanitizer_get_current_allocated_bytes());
  const auto memory = mallinfo2();
  return static_cast<double>(memory.uordblks + memory.hblkhd);
}

Traces traces() {
  return {countOf("/proc/self/task"), countOf("/proc/self/fd"), bytesInUse() / 1e6};
}

// To compare with: what is still on its way out here would only hide something later.
Traces settledTraces() {
  waitUntil([] { return false; }, 1500ms);
  return traces();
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
  meet(10);
  const Traces before = settledTraces();
  meet(times);
  // The media library clears up in its own time.
  Traces after{};
  const bool isClean = waitUntil([&] {
    after = traces();
    // The media library itself keeps a quarter of a megabyte of every room; a picture is far more.
    return after.threads <= before.threads + 1 && after.files <= before.files + 2 &&
           after.megabytes <= before.megabytes + times;
  });
  std::printf("%d meetings: threads %d to %d, files %d to %d, memory %.1f to %.1f MB\n", times,
              before.threads, after.threads, before.files, after.files, before.megabytes,
              after.megabytes);
  EXPECT_TRUE(isClean);
}

TEST(ManyMeetings, LeaveNothingBehind) { meetOften(10); }
TEST(ManyMeetings, DISABLED_LeaveNothingBehindInALongDay) { meetOften(100); }

TEST(ManyCameras, ClosedBeforeTheirFirstPictureLeaveNothingBehind) {
  const auto client = media::createMediaClient(media::DeviceSet::synthetic);
  ASSERT_EQ(client->unavailableReason(), QString());
  const auto open = [&](int times) {
    for (int i = 0; i < times; ++i) await(client->openCamera({}))->stop();
  };
  open(5);
  const Traces before = settledTraces();
  open(30);
  EXPECT_TRUE(waitUntil([&] { return traces().megabytes <= before.megabytes + 10; }));
}

}  // namespace
