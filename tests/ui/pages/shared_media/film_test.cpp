// A video file that somebody uploaded for the meeting.
#include "core/constants/api_endpoints.h"
#include "providers/shared_media/shared_media_controller.h"
#include "testing/meeting.h"
#include "testing/standin.h"
#include "ui/pages/auth/page_driver.h"

using namespace testing_kit;
using namespace Qt::StringLiterals;

namespace {

class Film : public Meeting {};

TEST_F(Film, IsMutedForWhoeverWantsIt) {
  join();
  const auto provider = providers::sharedMediaNotifierProvider(u"m1"_s);
  const auto watched = container.keep(provider);
  PageDriver screen(container, {640, 480}, u"MediaWindow/MediaWindow"_s);
  screen.window().setProperty("meetingId", u"m1"_s);
  container.holder(provider)->onSession({.provider = u"file"_s,
                                         .sourceId = u"film"_s,
                                         .state = u"playing"_s,
                                         .controllerChatId = u"u:2"_s,
                                         .anchorTsMs = clock->now().millis()});
  const auto is = [&](bool muted) {
    return waitUntil([&] {
      const auto objects = screen.window().findChildren<QObject*>();
      return std::ranges::any_of(objects, [&](const QObject* one) {
        return one->inherits("QAudioOutput") && one->property("muted").toBool() == muted;
      });
    });
  };
  EXPECT_TRUE(is(false));
  screen.click(u"Mute"_s);
  EXPECT_TRUE(is(true));
  // Something else had the stage.
  screen.window().setProperty("meetingId", QString());
  screen.window().setProperty("meetingId", u"m1"_s);
  EXPECT_TRUE(is(true));
  EXPECT_EQ(service->count(core::ApiEndpoints::sharedMediaLink(u"m1"_s)), 2)
      << "one player for each time";
  screen.click(u"Unmute"_s);
  EXPECT_TRUE(is(false));
}

// Over a real network it can be moved only once its first picture is there.
TEST_F(Film, OpensWhereItRests) {
  const Standin files;
  service->answer = [&, other = service->answer](const core::HttpRequest& call) {
    return call.path == core::ApiEndpoints::sharedMediaLink(u"m1"_s)
               ? fake_service::FakeSender::json(
                     200, {{"url", files.address("web") + u"/files/sample.mp4"_s}})
               : other(call);
  };
  join();
  const auto provider = providers::sharedMediaNotifierProvider(u"m1"_s);
  const auto watched = container.keep(provider);
  container.holder(provider)->onSession({.provider = u"file"_s,
                                         .sourceId = u"film"_s,
                                         .state = u"paused"_s,
                                         .positionMs = 1200,
                                         .controllerChatId = u"u:2"_s});
  PageDriver screen(container, {640, 480}, u"MediaWindow/MediaWindow"_s);
  screen.window().setProperty("meetingId", u"m1"_s);
  EXPECT_TRUE(waitUntil([&] {
    const auto objects = screen.window().findChildren<QObject*>();
    return std::ranges::any_of(objects, [](const QObject* one) {
      return one->inherits("QMediaPlayer") && one->property("position").toInt() == 1200;
    });
  }));
}

}  // namespace
