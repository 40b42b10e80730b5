// What stands in for a video that does not play here.
#include "providers/shared_media/shared_media_controller.h"
#include "testing/meeting.h"
#include "ui/pages/auth/page_driver.h"

using namespace providers;
using namespace testing_kit;
using namespace std::chrono_literals;
using namespace Qt::StringLiterals;

namespace {

class VideoCard : public Meeting {};

// This program was not prepared for browser views: as on a computer where they cannot be had.
TEST_F(VideoCard, SaysWhereTheMeetingIsAndRunsOn) {
  join();
  const auto provider = sharedMediaNotifierProvider(u"m1"_s);
  const auto watched = container.keep(provider);
  PageDriver screen(container, {640, 480}, u"MediaWindow/MediaWindow"_s);
  screen.window().setProperty("meetingId", u"m1"_s);
  SharedMediaSession session{.provider = u"youtube"_s,
                             .sourceId = u"aB3_-456789"_s,
                             .state = u"playing"_s,
                             .positionMs = 3'599'000,
                             .controllerChatId = u"u:2"_s,
                             .anchorTsMs = clock->now().millis()};
  container.holder(provider)->onSession(session);
  EXPECT_TRUE(screen.shows(u"Watching a video together"_s));
  EXPECT_TRUE(screen.shows(u"The host is at 59:59"_s));
  EXPECT_TRUE(screen.shows(u"The host controls playback"_s));
  pass(1s);
  EXPECT_TRUE(screen.shows(u"The host is at 1:00:00"_s));
  const auto folder = qEnvironmentVariable("PALVORA_PICTURES");
  if (!folder.isEmpty()) screen.window().grabWindow().save(folder + u"/card.png"_s);
  pass(15s);
  EXPECT_TRUE(waitUntil([&] { return !screen.find(u"The host is at 1:00:00"_s); }));
  EXPECT_FALSE(screen.find(u"The host is at 1:00:15"_s)) << "nobody has said so for long";

  session.controllerChatId = u"u:1"_s;
  container.holder(provider)->onSession(session);
  EXPECT_TRUE(waitUntil([&] { return !screen.find(u"The host controls playback"_s); }));
}

}  // namespace
