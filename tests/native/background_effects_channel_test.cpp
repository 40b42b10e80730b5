/*
 * Calls the effects channel by method name with a map of arguments, as an application would, and
 * compares whole replies. One test follows an effect from its start through a change of settings
 * to the removal of its output track; the other goes through the refusals. Both look at the fake
 * tracks behind the channel as well, since the sinks on the camera and the list of outputs tell
 * whether an effect really runs. In the second test the faults pile up and are not taken back, so
 * the order of its steps also shows which check comes first.
 */
#include "fake_tracks.h"

#include "native/background_engine/background_effects_channel.h"

#include <gmock/gmock.h>

namespace native {
namespace {

class BackgroundEffectsChannelTest : public testing::Test {
 protected:
  BackgroundEffectsChannelTest() {
    // Kept so that tests can send frames and count the sinks; the microphone is there only to be
    // refused.
    camera = tracks.addVideo("cam");
    tracks.addAudio("mic");
  }

  static QVariantMap call(const char* track, const char* processed, const char* type = "blur") {
    return {
        {QStringLiteral("trackId"), QString::fromUtf8(track)},
        {QStringLiteral("processedTrackId"), QString::fromUtf8(processed)},
        {QStringLiteral("effect"), QVariantMap{{QStringLiteral("type"), QString::fromUtf8(type)}}}};
  }
  ChannelReply apply(const QVariant& arguments) {
    return channel.handle(QStringLiteral("applyEffect"), arguments);
  }
  ChannelReply clear(const QVariant& arguments) {
    return channel.handle(QStringLiteral("clearEffect"), arguments);
  }
  // The reply that names the track to show from now on.
  static ChannelReply track(const char* id) {
    return ChannelReply::success(
        QVariantMap{{QStringLiteral("kind"), QStringLiteral("customTrack")},
                    {QStringLiteral("trackId"), QString::fromUtf8(id)}});
  }

  FakeTracks tracks;
  std::shared_ptr<FakeVideoTrack> camera;
  std::string modelError;
  // Stands in for loading the model. It reads modelError at each call, so a test can make loading
  // fail later by setting a text.
  BackgroundEffectsChannel channel{tracks, [this](std::string& error) {
                                     error = modelError;
                                     return modelError.empty();
                                   }};
};

TEST_F(BackgroundEffectsChannelTest, ProcessesACameraIntoANewTrack) {
  EXPECT_EQ(apply(call("cam", "out", "none")), ChannelReply::success()) << "nothing was running";
  EXPECT_EQ(apply(call("cam", "out")), track("out"));
  camera->send(plainFrame(32, 32, 90));
  EXPECT_EQ(tracks.outputs.at("out")->waitFor(1).width, 32);

  // With an effect already running, "none" under another id answers with that id but makes no
  // output and adds no second sink.
  EXPECT_EQ(apply(call("cam", "other", "none")), track("other")) << "settings only";
  EXPECT_EQ(camera->sinkCount(), 1u);
  EXPECT_FALSE(tracks.outputs.contains("other"));
  EXPECT_EQ(apply(call("out", "again")),
            ChannelReply::error("invalid_track", "Refusing to process an effect output track"));

  // Clearing without an output id stops the work on the camera but leaves the output track in
  // place. Only the call below, which names "out", removes it.
  EXPECT_EQ(clear(call("cam", "")), ChannelReply::success());
  EXPECT_EQ(camera->sinkCount(), 0u);
  EXPECT_TRUE(tracks.outputs.contains("out")) << "until a call names it";
  EXPECT_EQ(apply(call("cam", "out", "none")), ChannelReply::success());
  EXPECT_FALSE(tracks.outputs.contains("out"));
  EXPECT_EQ(clear(call("cam", "out")), ChannelReply::success()) << "twice does no harm";
}

TEST_F(BackgroundEffectsChannelTest, RefusesWithTheReason) {
  const auto invalid = [](const char* message) {
    return ChannelReply::error("invalid_args", message);
  };
  EXPECT_EQ(apply(QStringLiteral("text")), invalid("Expected a map argument"));
  // The arguments are checked before the method name: the same unknown method is "not implemented"
  // only once it comes with a map.
  EXPECT_EQ(channel.handle(QStringLiteral("x"), {}), invalid("Expected a map argument"));
  EXPECT_EQ(channel.handle(QStringLiteral("x"), QVariantMap{}), ChannelReply::notImplemented());
  EXPECT_EQ(apply(QVariantMap{}), invalid("Missing trackId or effect"));
  EXPECT_EQ(clear(QVariantMap{}), invalid("Missing trackId"));
  EXPECT_EQ(apply(call("gone", "out")),
            ChannelReply::error("track_not_found", "Camera track not found"));
  EXPECT_EQ(apply(call("mic", "out")),
            ChannelReply::error("invalid_track", "Track is not a video track"));
  const ChannelReply noCamera = ChannelReply::error(
      "no_virtual_camera", "Custom video source unavailable (libwebrtc m144.7559.02+ required).");
  EXPECT_EQ(apply(call("cam", "")), noCamera);
  tracks.canCreate = false;
  EXPECT_EQ(apply(call("cam", "out")), noCamera);
  // Creating tracks is still impossible here, yet the reply speaks of the model, so the model is
  // tried first.
  modelError = "no file";
  EXPECT_EQ(
      apply(call("cam", "out")),
      ChannelReply::error("model_unavailable", "Segmentation model could not be loaded: no file"));
  EXPECT_EQ(channel.handle(QStringLiteral("isSupported"), {}), ChannelReply::success(true));
  // This outranks the model error, which is still set as well.
  tracks.ready = false;
  EXPECT_EQ(channel.handle(QStringLiteral("isSupported"), {}), ChannelReply::success(false));
  EXPECT_EQ(apply(call("cam", "out")),
            ChannelReply::error("webrtc_not_ready", "fendra_webrtc plugin not initialised"));
  // None of the refused calls has left a sink behind.
  EXPECT_EQ(camera->sinkCount(), 0u);
}

}  // namespace
}  // namespace native
