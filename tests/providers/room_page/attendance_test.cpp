// Who is in the meeting with this device, and what still reaches this device when he is not.
#include "providers/room_session/attendance.h"
#include "room_page_test.h"

using namespace room_page_test;

namespace {

class Attendance : public Page {
 protected:
  void lose(media::DisconnectReason reason = media::DisconnectReason::signalClose) {
    client->room->end(reason);
    settle();
  }
  void goOnElsewhere() { lose(media::DisconnectReason::duplicateIdentity); }
  // The service lets him stay after an outage, but not with the rights that he had.
  void joinWithOtherRights() {
    token["accessToken"] = room_test::tokenFor({{"video", {{"canPublishSources", {"camera"}}}}});
    const int joined = called(u"connect"_s);
    client->room->joinAnew();
    settle();
    ASSERT_EQ(called(u"connect"_s), joined + 1);
  }
  void wait(std::chrono::seconds time) {
    for (; time > 0s; time -= 1s) pass(1s);
  }
};

TEST_F(Attendance, LastsWhileSomebodyIsBroughtBackAndNoLonger) {
  struct Case {
    const char* what;
    std::function<void()> happens;
    QList<bool> changes;
  };
  const auto beGivenUp = [&] {
    refuse(503, Json::object());
    lose();
    wait(70s);
    refusal.reset();
  };
  const Case cases[] = {
      {"a tunnel",
       [&] {
         refuse(503, Json::object());
         lose();
         wait(30s);
         refusal.reset();
         wait(10s);
       },
       {}},
      {"other rights", [&] { joinWithOtherRights(); }, {}},
      {"given up", beGivenUp, {false}},
      {"back by hand",
       [&] {
         beGivenUp();
         await(page->flow.rejoin());
       },
       {false, true}},
      {"another device", [&] { goOnElsewhere(); }, {false}},
      {"another device while he is brought back",
       [&] {
         refuse(409, {{"message", "already_joined"}, {"deviceLabel", "web"}});
         lose();
         wait(1s);
       },
       {false}},
      {"removed", [&] { lose(media::DisconnectReason::participantRemoved); }, {false}},
      {"ended", [&] { lose(media::DisconnectReason::roomDeleted); }, {false}},
      {"left", [&] { page.reset(); }, {false}},
  };
  for (const auto& [what, happens, changes] : cases) {
    SCOPED_TRACE(what);
    enter();
    ASSERT_TRUE(container.read(attendingProvider));
    QList<bool> heard;
    const auto listening =
        container.subscribe(attendingProvider, [&](const auto*, bool now) { heard += now; });
    happens();
    settle();
    EXPECT_EQ(heard, changes);
    refusal.reset();
    page.reset();
    settle();
  }
}

}  // namespace
