/*
 * Checks what a recording shows and plays, with inputs simple enough to work out the result by
 * hand. Pictures are stored in MediaSources under a name, and the Compositor draws a Scene by
 * looking up the name of each tile there. Sound takes the other half of MediaSources: it is pushed
 * into a queue per name and taken out in mixed blocks. RecordingTaps is tested last, as the part
 * that connects tracks to these slots and queues.
 */
#include "fake_tracks.h"

#include "native/local_recording/compositor.h"
#include "native/local_recording/recording_taps.h"

#include <gmock/gmock.h>

namespace native {
namespace {

using Colour = std::array<int, 3>;  // Red, green, blue.

constexpr Colour canvasGrey{18, 18, 18}, tileGrey{31, 31, 31}, black{0, 0, 0}, border{0, 128, 255},
    white{255, 255, 255};

class CompositorTest : public testing::Test {
 protected:
  // Notes the width as well, because at() needs it to find a row in the canvas.
  void compose(Scene scene, int width = 400, int height = 400) {
    compositor.setScene(std::move(scene));
    compositor.compose(canvas, width, height);
    width_ = width;
  }
  // The canvas holds blue, green, red and a fourth byte, so the order is turned round here.
  // Nothing checks the range: x and y must lie inside the last composed canvas.
  Colour at(int x, int y) const {
    const std::uint8_t* pixel = canvas.data() + (y * width_ + x) * 4;
    return {pixel[2], pixel[1], pixel[0]};
  }

  // Must stay above the compositor, which is built with it.
  MediaSources sources;
  Compositor compositor{sources};
  std::vector<std::uint8_t> canvas;
  int width_ = 0;
};

TEST_F(CompositorTest, FitsThePictureIntoItsTile) {
  // 640 x 480 shrinks by 0.625 to 400 x 300, which leaves (400 - 300) / 2 = 50 rows above and
  // below. The picture fills rows 50 to 349. Brightness 235 is white in video range.
  sources.videoSlot("cam")->store(plainFrame(640, 480, 235));
  compose({.tiles = {{.source = "cam", .w = 400, .h = 400}}});
  EXPECT_EQ(at(200, 49), tileGrey);
  EXPECT_EQ(at(0, 50), white);
  EXPECT_EQ(at(399, 349), white);
  EXPECT_EQ(at(200, 350), tileGrey);
  // A shared screen gets black bars instead of grey ones, and speaking draws nothing around it.
  compose({.tiles = {{.source = "cam", .w = 400, .h = 400, .share = true, .speaking = true}}});
  EXPECT_EQ(at(0, 0), black) << "a screen has no border";
  compose({.tiles = {{.source = "none", .x = 10, .y = 10, .w = 100, .h = 50, .share = true},
                     {.x = 200, .y = 10, .w = 100, .h = 50, .speaking = true}}});
  EXPECT_EQ(at(9, 10), canvasGrey);
  EXPECT_EQ(at(10, 10), tileGrey) << "without a picture a screen is grey too";
  // The border is 3 pixels wide: from the tile's left edge at 200 it covers columns 200 to 202.
  EXPECT_EQ(at(202, 30), border);
  EXPECT_EQ(at(203, 30), tileGrey);
}

// A frame of 4 x 2 pixels, each with its own brightness.
VideoFrame numbered(int rotation) {
  WritableFrame made = makeFrame(4, 2);
  // Brightness runs from 40 to 180 in steps of 20, far enough apart to tell the pixels after
  // rounding. Both colour planes at 128 make them grey.
  for (int i = 0; i < 8; ++i) made.y[i] = static_cast<std::uint8_t>(40 + i * 20);
  std::fill_n(made.u, 2, std::uint8_t{128});
  std::fill_n(made.v, 2, std::uint8_t{128});
  made.frame.rotation = rotation;
  return made.frame;
}

TEST_F(CompositorTest, TurnsPicturesUpright) {
  struct Case {
    int rotation, width, height;
    std::vector<int> order;  // Which source pixel stands where.
  };
  // The rotation is clockwise: at 90 the source's upper row 0, 1, 2, 3 becomes the right column,
  // read from top to bottom.
  for (const Case& c :
       {Case{0, 4, 2, {0, 1, 2, 3, 4, 5, 6, 7}}, Case{90, 2, 4, {4, 0, 5, 1, 6, 2, 7, 3}},
        Case{180, 4, 2, {7, 6, 5, 4, 3, 2, 1, 0}}, Case{270, 2, 4, {3, 7, 2, 6, 1, 5, 0, 4}}}) {
    sources.videoSlot("cam")->store(numbered(c.rotation));
    compose({.tiles = {{.source = "cam", .w = c.width, .h = c.height}}}, c.width, c.height);
    std::vector<int> order;
    // Turns a grey value back into the pixel's number. Source pixel 1 has brightness 60 and is
    // drawn as 51; 51 * 219 / 255 + 16 is 59.8, and (59.8 - 40) / 20 rounds to 1.
    for (int i = 0; i < 8; ++i)
      order.push_back(static_cast<int>(std::lround((canvas[i * 4] * 219 / 255.0 + 16 - 40) / 20)));
    EXPECT_EQ(order, c.order) << c.rotation;
  }
}

TEST_F(CompositorTest, ClipsWhatReachesBeyondTheCanvas) {
  sources.videoSlot("cam")->store(plainFrame(64, 64, 235));
  // The tile hangs over the upper left corner, then the lower right, then lies fully outside to
  // the left and below. Nothing is compared in this loop; it is there to run the clipping of
  // picture, border and texts.
  for (const auto& [x, y] : {std::pair{-50, -50}, {50, 50}, {-500, 10}, {10, 500}})
    compose({.tiles = {{.source = "cam",
                        .x = x,
                        .y = y,
                        .w = 100,
                        .h = 100,
                        .speaking = true,
                        .label = "name"}},
             .clock = "name"},
            100, 100);
  // Only the tile's lower right quarter is on the canvas, up to and including (49, 49).
  compose({.tiles = {{.source = "cam", .x = -50, .y = -50, .w = 100, .h = 100}}}, 100, 100);
  EXPECT_EQ(at(49, 49), white);
  EXPECT_EQ(at(50, 50), canvasGrey);
}

TEST_F(CompositorTest, BlendsNamesWithoutDarkEdges) {
  // Half covered white, as premultiplied pixels have it, then clear, then full red.
  compositor.setBitmap("name", {3, 1, {128, 128, 128, 128, 0, 0, 0, 0, 0, 0, 255, 255}});
  compose({.tiles = {{.w = 100, .h = 100, .label = "name"}}, .clock = "name"});
  // The colour is already multiplied by its cover, so only the ground is weakened: 128 + 31 * 127
  // / 255 is 143. Multiplying the 128 once more would give about 80, a dark edge.
  EXPECT_EQ(at(10, 89), (Colour{143, 143, 143}));
  EXPECT_EQ(at(11, 89), tileGrey);
  EXPECT_EQ(at(12, 89), (Colour{255, 0, 0}));
  // The clock uses the same bitmap, set against the right with 12 pixels to spare, so its last
  // pixel, the red one, is at column 387.
  EXPECT_EQ(at(400 - 12 - 1, 12), (Colour{255, 0, 0}));
}

TEST(MediaSources, MixesAndResamplesSound) {
  MediaSources sources;
  // 160 single samples at 16000 are 10 ms. At 48000 in stereo that makes 480 pairs, the 960 values
  // expected below.
  const std::vector<std::int16_t> low(160, 1000), loud(960, 30000);
  sources.audioQueue("a")->push(low.data(), 16000, 1, 160);
  EXPECT_EQ(sources.audioQueue("a")->size(), 960u);
  MediaSources::AudioBlock block;
  sources.mixBlock(block);
  EXPECT_THAT(block, testing::Each(1000));
  sources.mixBlock(block);
  EXPECT_THAT(block, testing::Each(0)) << "a dry queue is silent";

  // "a" has sound for only half a block. Up to value 479 both add to 60000 and are cut to 32767;
  // from 480 on "b" is alone with 30000.
  sources.audioQueue("a")->push(loud.data(), 48000, 2, 240);
  sources.audioQueue("b")->push(loud.data(), 48000, 2, 480);
  sources.mixBlock(block);
  EXPECT_EQ(block[479], 32767) << "too loud is cut, not wrapped";
  EXPECT_EQ(block[480], 30000);

  // 13 seconds are pushed, but 12 * 48000 * 2 = 1152000 values remain.
  for (int i = 0; i < 1300; ++i) sources.audioQueue("a")->push(loud.data(), 48000, 2, 480);
  EXPECT_EQ(sources.audioQueue("a")->size(), 1152000u) << "twelve seconds at most";
}

// The encoder has made the file two seconds late when somebody begins to speak.
TEST(MediaSources, WhoSpeaksWhileTheFileIsLateIsHeardAtHisTime) {
  MediaSources sources;
  std::chrono::seconds recorded{0};
  sources.follow([&] { return recorded; });
  const auto voice = sources.audioQueue("a");
  const std::vector<std::int16_t> sound(960, 1000);
  // Changed after the queue was made but before its first sound, so the delay has to be worked out
  // when sound arrives.
  recorded = std::chrono::seconds(2);
  for (int i = 0; i < 10; ++i) voice->push(sound.data(), 48000, 2, 480);
  MediaSources::AudioBlock block{};
  int silent = 0;
  // Blocks last 10 ms, so two seconds are 200. The count includes the block that ends the silence,
  // hence the margin, and the limit of 1000 ends the loop if no sound ever comes.
  for (; block.back() == 0 && silent < 1000; ++silent) sources.mixBlock(block);
  EXPECT_NEAR(silent, 200, 2);
  sources.mixBlock(block);
  EXPECT_THAT(block, testing::Each(1000)) << "without gaps from then on";
}

TEST(RecordingTaps, FollowTheWantedTracks) {
  FakeTracks tracks;
  const auto camera = tracks.addVideo("cam");
  const auto microphone = tracks.addAudio("mic");
  MediaSources sources;
  std::vector<std::string> log;
  RecordingTaps taps(tracks, sources, [&](const std::string& line) { log.push_back(line); });
  // The repeated name is tapped once, and an audio track asked for as video is reported like a
  // missing one.
  taps.updateVideo({"cam", "cam", "gone", "mic"});
  taps.updateAudio({"mic"});
  EXPECT_EQ(camera->sinkCount(), 1u);
  EXPECT_THAT(log, testing::ElementsAre("tapping video cam", "video track not found: gone",
                                        "video track not found: mic", "tapping audio mic"));
  camera->send(plainFrame(8, 8, 100));
  EXPECT_EQ(sources.frame("cam").width, 8);
  // Samples of 32 bits are dropped instead of being read as twice as many short ones.
  const std::int32_t wide[8] = {};
  microphone->send({wide, 32, 48000, 1, 8});
  EXPECT_EQ(sources.audioQueue("mic")->size(), 0u) << "only 16-bit sound";

  // A new track under the old id: the same list of names must move the tap from the old object to
  // the new.
  const auto afterReconnect = tracks.addAudio("mic");
  taps.updateAudio({"mic"});
  EXPECT_EQ(microphone->sinkCount(), 0u);
  EXPECT_EQ(afterReconnect->sinkCount(), 1u);
  // An empty list removes the taps and also the last picture, so nobody stays frozen in the
  // recording.
  taps.updateVideo({});
  EXPECT_EQ(camera->sinkCount(), 0u);
  EXPECT_TRUE(sources.frame("cam").isEmpty());
  EXPECT_EQ(log.back(), "untapped video cam");
  taps.removeAll();
  EXPECT_EQ(afterReconnect->sinkCount(), 0u);
}

}  // namespace
}  // namespace native
