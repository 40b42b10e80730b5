#include "host/media_plugins.h"

#include "testing/testing.h"

using namespace Qt::StringLiterals;
using testing_kit::await;

namespace {

const QString effects = QString::fromLatin1(native::BackgroundEffectsChannel::name);
const QVariantMap blurOfCamera{{u"trackId"_s, u"camera"_s},
                               {u"processedTrackId"_s, u"processed"_s},
                               {u"effect"_s, QVariantMap{{u"type"_s, u"blur"_s}}}};

struct MediaPluginsTest : testing::Test {
  MediaPluginsTest() { tracks->add(u"camera"_s, camera); }

  const std::shared_ptr<media::TrackDirectory> tracks = std::make_shared<media::TrackDirectory>();
  const std::shared_ptr<media::PictureTrack> camera = std::make_shared<media::PictureTrack>();
  host::MethodChannels channels;
  std::optional<host::MediaPlugins> plugins{std::in_place, channels.host, tracks};
};

TEST_F(MediaPluginsTest, TheFirstEffectDoesNotStopTheWindowAndCallsKeepTheirOrder) {
  auto first = channels.application.invoke(effects, u"applyEffect"_s, blurOfCamera);
  auto second = channels.application.invoke(effects, u"clearEffect"_s, blurOfCamera);
  EXPECT_FALSE(first.done());
  EXPECT_FALSE(second.done());
  try {
    const auto reply = await(std::move(first));
    EXPECT_EQ(reply.toMap().value(u"trackId"_s), u"processed"_s);
  } catch (const host::ChannelError& refusal) {
    if (refusal.code == u"model_unavailable") GTEST_SKIP() << "no model here";
    throw;
  }
  await(std::move(second));
  EXPECT_FALSE(tracks->find(u"processed"_s)) << "cleared after it was applied";

  const auto later = channels.application.invoke(effects, u"applyEffect"_s, blurOfCamera);
  EXPECT_TRUE(later.done()) << "the model is there";
}

TEST_F(MediaPluginsTest, AnEffectMayWaitLongerThanTheEngineLives) {
  auto applied = channels.application.invoke(effects, u"applyEffect"_s, blurOfCamera);
  plugins.reset();
  EXPECT_THROW(await(std::move(applied)), host::ChannelError);
}

}  // namespace
