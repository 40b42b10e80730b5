// A video file that somebody uploaded for the meeting.
#include "core/constants/api_endpoints.h"
#include "providers/shared_media/shared_media_controller.h"
#include "testing/meeting.h"
#include "testing/standin.h"
#include "ui/pages/auth/page_driver.h"

using namespace testing_kit;
using namespace Qt::StringLiterals;

namespace {

class Film : public Meeting {
 protected:
  // Somebody else drives it.
  void watch(providers::SharedMediaSession session) {
    join();
    watched = container.keep(provider);
    session.provider = u"file"_s;
    session.sourceId = u"film"_s;
    session.controllerChatId = u"u:2"_s;
    container.holder(provider)->onSession(session);
  }

 private:
  const kit::NotifierProvider<providers::SharedMediaController> provider =
      providers::sharedMediaNotifierProvider(u"m1"_s);
  kit::Subscription watched;
};

TEST_F(Film, IsMutedForWhoeverWantsIt) {
  watch({.state = u"playing"_s, .anchorTsMs = clock->now().millis()});
  PageDriver screen(container, {640, 480}, u"MediaWindow/MediaWindow"_s);
  screen.window().setProperty("meetingId", u"m1"_s);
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
  watch({.state = u"paused"_s, .positionMs = 1200});
  PageDriver screen(container, {640, 480}, u"MediaWindow/MediaWindow"_s);
  screen.window().setProperty("meetingId", u"m1"_s);
  EXPECT_TRUE(waitUntil([&] {
    const auto objects = screen.window().findChildren<QObject*>();
    return std::ranges::any_of(objects, [](const QObject* one) {
      return one->inherits("QMediaPlayer") && one->property("position").toInt() == 1200;
    });
  }));
}

// Without a window it would stand still from then on.
TEST_F(Film, KeepsItsWindowWhenItLeavesTheWholeScreen) {
  watch({.state = u"playing"_s});
  bool hasLeft = false;
  PageDriver screen(container, {900, 480}, u"MediaWindow/StageWindow"_s);
  screen.window().setProperty("meetingId", u"m1"_s);
  const QString whole = u"Fullscreen (or double-tap)"_s, leave = u"Exit fullscreen"_s;
  ASSERT_TRUE(screen.shows(whole));
  const auto objects = screen.window().findChildren<QQuickItem*>();
  const auto picture = std::ranges::find_if(
      objects, [](const QQuickItem* one) { return one->inherits("QQuickVideoOutput"); });
  ASSERT_NE(picture, objects.end());
  // The picture itself does not say so.
  QObject::connect((*picture)->parentItem(), &QQuickItem::windowChanged, [&] { hasLeft = true; });
  screen.click(whole);
  ASSERT_TRUE(screen.shows(leave));
  const QPointer<QQuickItem> page = screen.find(leave);
  screen.click(leave);
  EXPECT_TRUE(waitUntil([&] { return !page; }));
  EXPECT_FALSE(hasLeft);
}

}  // namespace
