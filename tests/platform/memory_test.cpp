#include "platform/memory.h"

#include <malloc.h>

#include <atomic>
#include <thread>

#include "testing/testing.h"

namespace {

std::atomic<int> trimsBegun = 0, trimsEnded = 0;
std::atomic<bool> trimsMet = false;

}  // namespace

// In place of the C library's, which only crashes now and then when two threads meet in it.
extern "C" int malloc_trim(size_t) noexcept {
  if (trimsBegun++ != trimsEnded) trimsMet = true;
  std::this_thread::sleep_for(std::chrono::milliseconds(100));
  ++trimsEnded;
  return 0;
}

TEST(Memory, OfRoomsThatEndTogetherIsGivenBackInTurn) {
  platform::giveMemoryBack();
  platform::giveMemoryBack();
  ASSERT_TRUE(testing_kit::waitUntil([] { return trimsEnded == 2; }));
  EXPECT_FALSE(trimsMet);
}
