// The computer changes its address in a meeting, as when a cable is pulled out. In a network of
// this program's own.
#include <sched.h>

#include "providers/room_session/person.h"

using namespace room_test;

namespace {

bool inShell(const QString& commands) {
  return QProcess::execute(u"sh"_s, {u"-ec"_s, commands}) == 0;
}

// Before the program has threads, which would stay outside.
const bool isAlone = unshare(CLONE_NEWNET) == 0;

TEST(ChangedAddress, LeavesTheMeetingGoing) {
  if (!isAlone) GTEST_SKIP() << "may not make a network of its own";
  ASSERT_TRUE(inShell(u"ip link set lo up"_s));
  if (const auto reason = whyNoMedia(); !reason.empty()) GTEST_SKIP() << reason;
  // A way out, but none to a name server that would be waited for.
  const QString route = u"ip route add 192.0.2.0/24 dev palvora0"_s;
  ASSERT_TRUE(inShell(route));
  Standin service;
  Person ada, ben;
  ada.signIn(u"demo@example.com"_s);
  const QString meeting = ada.meetingNamed(u"Product sync"_s);
  ada.join(meeting, u"Ada"_s, true);
  ben.join(meeting, u"Ben"_s, true);
  ASSERT_TRUE(ada.receives(ben, Source::camera));

  int reconnections = 0;
  const auto listening =
      ada.container.subscribe(roomNotifierProvider, [&](const auto* before, const RoomState& now) {
        if (before && before->isReconnecting() && now.isConnected()) ++reconnections;
      });
  ASSERT_TRUE(
      inShell(u"ip addr flush dev palvora0; ip addr add 198.51.100.7/24 dev palvora0; "_s + route));
  EXPECT_TRUE(waitUntil([&] { return reconnections > 0; }));
  EXPECT_TRUE(ada.receives(ben, Source::camera));
  EXPECT_TRUE(ben.receives(ada, Source::camera));
}

}  // namespace
