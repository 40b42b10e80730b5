#include "fake_service/http_server.h"
#include "providers/shared_media/embed_check.h"
#include "providers/shared_media/shared_media_session.h"
#include "testing/testing.h"

using namespace providers;
using namespace testing_kit;
using namespace Qt::StringLiterals;

namespace {

const QString video = u"aB3_-456789"_s;

TEST(SharedMediaSession, FindsTheVideoInWhatSomebodyPasted) {
  const std::pair<QString, bool> cases[] = {
      {video, true},
      {u"  "_s + video + u"\n"_s, true},
      {video + u"0"_s, false},
      {video.left(10), false},
      {u""_s, false},
      {u"https://www.youtube.com/watch?t=3&v="_s + video + u"&list=x"_s, true},
      {u"HTTPS://M.YouTube.com/watch?v="_s + video, true},
      {u"https://www.youtube.com/watch?v="_s + video.left(10), false},
      {u"www.youtube.com/shorts/"_s + video, true},
      {u"https://www.youtube-nocookie.com/embed/"_s + video + u"?rel=0"_s, true},
      {u"https://www.youtube.com/embed"_s, false},
      {u"youtu.be/"_s + video + u"/more"_s, true},
      {u"https://youtu.be/"_s, false},
      {u"https://youtu.be"_s, false},
      {u"https://video.example/embed/"_s + video, false},
      {u"https://youtube.com/watch?v=%"_s, false},
  };
  for (const auto& [text, isFound] : cases)
    EXPECT_EQ(SharedMediaSession::parseYoutubeId(text), isFound ? std::optional(video) : std::nullopt)
        << text.toStdString();
}

TEST(SharedMediaSession, KnowsWhereTheVideoShouldBe) {
  const auto at = [](const QString& state, std::int64_t position, double rate,
                     std::int64_t passed) {
    return SharedMediaSession{
        .state = state, .positionMs = position, .rate = rate, .anchorTsMs = 1'000'000}
        .expectedPositionMs(1'000'000 + passed);
  };
  EXPECT_EQ(at(u"playing"_s, 10'000, 1, 2'500), 12'500);
  EXPECT_EQ(at(u"playing"_s, 10'000, 1.5, 1'001), 11'502);
  EXPECT_EQ(at(u"playing"_s, 10'000, 1, -10'001), 0);
  EXPECT_EQ(at(u"paused"_s, 10'000, 1, 2'500), 10'000);
  EXPECT_GE(at(u"playing"_s, std::numeric_limits<std::int64_t>::max(), 16, 1), 0);
}

TEST(SharedMediaSession, TheEmbedCheckUnderstandsTheVideoSite) {
  fake_service::HttpServer server;
  config::VideoSite site;
  site.embedInfoUrl = server.address() + u"/oembed"_s;
  using enum YoutubeEmbedStatus;
  const std::pair<int, YoutubeEmbedStatus> cases[] = {
      {200, embeddable},  {401, blocked},     {403, blocked},
      {400, unavailable}, {404, unavailable}, {500, unknown},
  };
  for (const auto& [status, meaning] : cases) {
    server.answer = [status = status](const auto&) {
      return fake_service::ServerAnswer{.status = status};
    };
    EXPECT_EQ(await(checkYoutubeEmbeddable(site, video)), meaning) << status;
  }
  EXPECT_EQ(server.calls[0].target, "/oembed?url=https%3A%2F%2Fwww.youtube.com%2Fwatch%3Fv%3D" +
                                        video.toUtf8() + "&format=json");
  server.answer = [](const auto&) { return fake_service::ServerAnswer{.silent = true}; };
  EXPECT_EQ(await(checkYoutubeEmbeddable(site, video)), unknown);
  site.embedInfoUrl = u"http://127.0.0.1:1/"_s;
  EXPECT_EQ(await(checkYoutubeEmbeddable(site, video)), unknown);
}

}  // namespace
