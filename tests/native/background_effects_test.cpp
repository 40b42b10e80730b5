/*
 * Tests the effects on pixels, from the reading of settings to the finished frame. An
 * EffectPipeline is given settings and then works on a buffer of four bytes a pixel in place; its
 * result says whether it changed the frame. Background pictures are loaded both from the built-in
 * resources and from a file, and the settings are parsed from the application's map. The last test
 * puts a BackgroundEffectProcessor between a fake camera and an output and looks at what arrives
 * there.
 */
#include "fake_tracks.h"

#include "native/background_engine/background_effect_processor.h"
#include "native/background_engine/segmentation.h"
#include "native/pixels/bgra.h"

#include <QDir>
#include <QImageWriter>
#include <QTemporaryDir>

#include <gmock/gmock.h>

#include <filesystem>

namespace native {
namespace {

using Bytes = std::vector<std::uint8_t>;

// Keeps a reference, so the list of lines must outlive the pipeline that logs into it. The tests
// declare it first for that reason.
EffectPipeline::Log into(std::vector<std::string>& lines) {
  return [&lines](const std::string& line) { lines.push_back(line); };
}

TEST(EffectPipeline, BlursTheRoomAndKeepsTheFace) {
  const std::string model = findSegmentationModel();
  if (!std::filesystem::exists(model)) GTEST_SKIP() << "built without the model";
  const Picture photo = loadBackgroundImage(TEST_DATA "/astronaut.jpg");
  std::vector<std::string> log;
  EffectPipeline pipeline(model, into(log));
  pipeline.setSettings({.kind = EffectKind::Blur});
  Bytes frame = photo.pixels;
  ASSERT_TRUE(pipeline.apply(frame.data(), 256, 256));
  // Sums the differences over a block of 10 x 10 pixels whose top left corner is (x, y). The inner
  // loop runs over 40 bytes, ten pixels of four bytes: for (105, 50) the first is (50 * 256 + 105)
  // * 4 = 51620.
  const auto changed = [&](int x, int y) {
    int sum = 0;
    for (int dy = 0; dy < 10; ++dy)
      for (int i = 0; i < 40; ++i) {
        const std::size_t at = ((y + dy) * 256 + x) * 4 + i;
        sum += std::abs(frame[at] - photo.pixels[at]);
      }
    return sum;
  };
  EXPECT_EQ(changed(105, 50), 0) << "the face";
  EXPECT_GT(changed(30, 60), 2000) << "the flag behind";
  EXPECT_THAT(log, testing::ElementsAre(testing::StartsWith(
                       "[bg-effect] selfie segmenter ready (256x256 model) from ")));

  // No file is named, so loading fails and a plain colour takes the picture's place. The frame is
  // copied from the photo again because the last call wrote into it.
  pipeline.setSettings({.kind = EffectKind::CustomImage});
  frame = photo.pixels;
  ASSERT_TRUE(pipeline.apply(frame.data(), 256, 256));
  EXPECT_EQ(frame[(10 * 256 + 240) * 4], 32) << "without a picture a dark grey";
  EXPECT_EQ(log.back(), "[bg-effect] failed to load background image ''");

  pipeline.setSettings({.kind = EffectKind::None});
  // False tells the caller that there is nothing to do for this frame.
  EXPECT_FALSE(pipeline.apply(frame.data(), 256, 256));
}

TEST(EffectPipeline, WithoutAModelItLearnsTheRoomFirst) {
  std::vector<std::string> log;
  EffectPipeline pipeline("/nowhere/model.tflite", into(log));
  pipeline.setSettings({.kind = EffectKind::PresetImage, .presetName = "aurora"});
  const Bytes room(64 * 48 * 4, 90);
  Bytes frame = room;
  // While it learns, the pipeline returns false and leaves the frame alone; the 46th frame is the
  // first to be changed.
  for (int i = 0; i < 45; ++i) ASSERT_FALSE(pipeline.apply(frame.data(), 64, 48));
  EXPECT_EQ(frame, room);
  // Puts a bright block into columns 20 to 39 and rows 10 to 39, something the learned room did
  // not have. Below, (30, 25) lies inside it and must stay, while the corner is room and is
  // replaced.
  for (int y = 10; y < 40; ++y)
    std::fill_n(frame.begin() + (y * 64 + 20) * 4, 20 * 4, std::uint8_t{200});
  ASSERT_TRUE(pipeline.apply(frame.data(), 64, 48));
  EXPECT_EQ(frame[(25 * 64 + 30) * 4], 200) << "the person";
  EXPECT_EQ(frame[0], 59) << "aurora's corner";
  EXPECT_THAT(log, testing::ElementsAre(testing::EndsWith(
                       "(failed to load model: /nowhere/model.tflite) — falling back to "
                       "background-subtraction heuristic")));
}

// The same radius of 12 gives a smaller factor for a smaller picture, 10 instead of 15. The ends
// are covered too: radius 0 still gives 4, and both 34 and 200 stop at 16.
TEST(EffectPipeline, BlurStrength) {
  struct Case {
    float radius;
    int width, height, factor;
  };
  for (const Case& c : {Case{12, 1280, 720, 15}, Case{12, 640, 480, 10}, Case{0, 160, 120, 4},
                        Case{34, 160, 120, 16}, Case{200, 1280, 720, 16}})
    EXPECT_EQ(blurFactor(c.radius, c.width, c.height), c.factor) << c.radius << " " << c.width;
}

TEST(EffectSettings, ReadsTheApplicationsDescription) {
  const auto parse = [](const QVariantMap& map) { return parseEffectSettings(map); };
  const QString type = QStringLiteral("type"), asset = QStringLiteral("assetPath"),
                file = QStringLiteral("filePath"), radius = QStringLiteral("blurRadius");
  const QString blur = QStringLiteral("blur"), preset = QStringLiteral("presetImage");
  EXPECT_EQ(parse({}).kind, EffectKind::None);
  EXPECT_EQ(parse({{type, blur}, {radius, 20}}).blurRadius, 20.0f);
  EXPECT_EQ(parse({{type, blur}, {radius, 7.9}}).blurRadius, 7.9f);
  // A radius is read from an int or a double. This one is neither, so the default of 12 stands.
  EXPECT_EQ(parse({{type, blur}, {radius, qint64(20)}}).blurRadius, 12.0f);
  // The name is what follows the last slash of either kind, in small letters and without its last
  // extension only: "x.y.z" becomes "x.y". An empty path falls back to "sunrise".
  for (const auto& [path, name] : {std::pair{"assets/backgrounds/Aurora.PNG", "aurora"},
                                   {"a\\b\\x.y.z", "x.y"},
                                   {"", "sunrise"}})
    EXPECT_EQ(parse({{type, preset}, {asset, QString::fromUtf8(path)}}).presetName, name);
  // A file path wins over the type: the kind becomes CustomImage although a preset was asked for.
  // The preset's name is still filled in.
  const EffectSettings both = parse(
      {{type, preset}, {asset, QStringLiteral("x/lake.jpg")}, {file, QStringLiteral("/p.jpg")}});
  EXPECT_EQ(both, (EffectSettings{EffectKind::CustomImage, 12.0f, "lake", "/p.jpg"}));
}

// Whoever adds or removes a picture has to change this count, and a new one must load 1280 wide.
TEST(BackgroundPictures, AreBuiltIn) {
  const QDir folder(QStringLiteral(":/assets/images/backgrounds"));
  EXPECT_EQ(folder.entryList().size(), 13);
  for (const QString& name : folder.entryList())
    EXPECT_EQ(loadBackgroundImage(folder.filePath(name).toStdString()).width, 1280)
        << name.toStdString();
}

TEST(BackgroundPictures, PhotosStandUpright) {
  const QTemporaryDir folder;
  const QString path = folder.filePath(QStringLiteral("photo.jpg"));
  QImage photo(64, 32, QImage::Format_RGB32);
  photo.fill(Qt::gray);
  QImageWriter writer(path);
  // The pixels are still written as 64 x 32, with a note in the file that they are to be turned. A
  // loader that ignores the note would return 64 x 32 below.
  writer.setTransformation(QImageIOHandler::TransformationRotate90);
  ASSERT_TRUE(writer.write(photo));
  const Picture picture = loadBackgroundImage(path.toStdString());
  EXPECT_EQ(std::pair(picture.width, picture.height), std::pair(32, 64));
}

TEST(BackgroundEffectProcessor, SendsARawFrameOnWhenProcessingFails) {
  const auto camera = std::make_shared<FakeVideoTrack>();
  const auto output = std::make_shared<FrameKeeper>();
  {
    const BackgroundEffectProcessor processor(camera, {.kind = EffectKind::Blur}, output);
    // A width of 0 makes the frame impossible to process, and the timestamp tells that it is this
    // very frame that arrives.
    VideoFrame broken = plainFrame(4, 4, 50);
    broken.width = 0;
    broken.timestampUs = 77;
    camera->send(broken);
    EXPECT_EQ(output->waitFor(1).timestampUs, 77);
    camera->send(plainFrame(64, 48, 50));
    EXPECT_EQ(output->waitFor(2).width, 64) << "the next frame is worked on again";
  }
  // The processor is gone at the end of the block and must have taken its sink off the camera.
  EXPECT_EQ(camera->sinkCount(), 0u);
}

}  // namespace
}  // namespace native
