/*
 * Tests how a person is separated from the background, both with a neural model and by comparing
 * with a learned picture. SelfieSegmenter takes RGBA-sized frames of four bytes a pixel and fills
 * a mask of one byte a pixel, 255 for the person and 0 for the rest. A fake model replaces the
 * network where the tests need known answers or a count of its runs. BackgroundModel has to see a
 * number of frames before it gives masks at all.
 */
#include "native/background_engine/segmentation.h"
#include "native/background_engine/background_model.h"
#include "native/background_engine/compositing.h"
#include "native/background_engine/selfie_segmenter.h"

#include <QTemporaryDir>

#include <gmock/gmock.h>

#include <filesystem>
#include <fstream>

namespace native {
namespace {

using Bytes = std::vector<std::uint8_t>;

// Answers every pixel alike and counts how often it is asked.
class FakeModel : public SegmentationModel {
 public:
  FakeModel(std::vector<float> answer, Output output)
      : answer(std::move(answer)), output_(output) {}
  int inputWidth() const override { return 16; }
  int inputHeight() const override { return 16; }
  Output output() const override { return output_; }
  // The caller sizes the output, so its length divided by the answer's gives the pixels. For two
  // channels of 256 pixels, sample 300 is channel 300 / 256 = 1 when channels come first, and
  // channel 300 % 2 = 0 when they come last.
  bool run(const std::vector<float>& input, std::vector<float>& output) override {
    ++runs;
    firstInput = input[0];
    const std::size_t pixels = output.size() / answer.size();
    for (std::size_t i = 0; i < output.size(); ++i)
      output[i] = output_.channelsFirst ? answer[i / pixels] : answer[i % answer.size()];
    return true;
  }

  std::vector<float> answer;
  int runs = 0;
  float firstInput = 0;

 private:
  Output output_;
};

TEST(Segmentation, FindsThePersonInAPhoto) {
  const std::string path = findSegmentationModel();
  // The search gives a path even when no model is there, so the file itself has to be checked.
  if (!std::filesystem::exists(path)) GTEST_SKIP() << "built without the model";
  const Picture photo = loadBackgroundImage(TEST_DATA "/astronaut.jpg");
  ASSERT_EQ(photo.width, 256);
  const std::string folder = std::filesystem::path(path).parent_path().string();
  for (const char* model : {"/selfie_segmenter.tflite", "/selfie_segmenter_landscape.tflite"}) {
    std::string error;
    const auto segmenter = SelfieSegmenter::create(folder + model, error, 2, false);
    ASSERT_TRUE(segmenter) << error;
    Bytes mask(256 * 256);
    ASSERT_TRUE(segmenter->run(photo.pixels.data(), 256, 256, mask.data()));
    // Only areas that are clearly person or clearly background are compared; the outline between
    // them may differ from model to model.
    for (int y = 40; y < 70; ++y)
      for (int x = 95; x < 130; ++x) ASSERT_EQ(mask[y * 256 + x], 255) << model << x << "," << y;
    for (int y = 0; y < 60; ++y)
      for (int x = 170; x < 256; ++x) ASSERT_EQ(mask[y * 256 + x], 0) << model << x << "," << y;
  }
}

TEST(Segmentation, SaysWhyAModelCannotBeLoaded) {
  QTemporaryDir folder;
  const std::string missing = folder.path().toStdString() + "/none.tflite";
  std::string error;
  EXPECT_FALSE(SelfieSegmenter::create(missing, error, 2, false));
  EXPECT_EQ(error, "failed to load model: " + missing);

  const std::string broken = folder.path().toStdString() + "/broken.tflite";
  // The temporary stream closes at the end of this statement, so the text is on disk before the
  // model is loaded.
  std::ofstream(broken) << "not a model at all, but long enough to be read as one";
  EXPECT_FALSE(SelfieSegmenter::create(broken, error, 2, false));
  EXPECT_EQ(error, "failed to load model: " + broken);
}

TEST(Segmentation, PrefersTheBetterModelFiles) {
  QTemporaryDir program;
  const std::string folder = program.path().toStdString() + "/data/assets/models/";
  std::filesystem::create_directories(folder);
  // With no model file in the folder yet, the answer is still a full path, which then serves for
  // the error message of a failed load.
  EXPECT_EQ(findSegmentationModel(program.path().toStdString()),
            folder + "selfie_segmenter_landscape.tflite");
  std::ofstream(folder + "selfie_segmenter.tflite") << "x";
  std::ofstream(folder + "pp_humanseg_v2.tflite") << "x";
  const std::string best = findSegmentationModel(program.path().toStdString());
  EXPECT_EQ(best, folder + "pp_humanseg_v2.tflite");
  EXPECT_TRUE(wantsSignedInput(best));
  EXPECT_FALSE(wantsSignedInput(folder + "selfie_segmenter.tflite"));
}

TEST(Segmentation, ReadsEveryKindOfModelOutput) {
  struct Case {
    const char* name;
    std::vector<float> answer;
    SegmentationModel::Output output;
    int expected;
  };
  // One channel holds the person's probability; with two, the second is the person's and the first
  // the background's.
  const SegmentationModel::Output one{16, 16, 1, false}, last{16, 16, 2, false},
      first{16, 16, 2, true};
  for (const Case& c : {Case{"person", {0.9f}, one, 255}, Case{"nobody", {0.1f}, one, 0},
                        Case{"probabilities", {0.1f, 0.9f}, last, 255},
                        Case{"probabilities of background", {0.9f, 0.1f}, last, 0},
                        Case{"scores", {-4.f, 4.f}, last, 255},
                        Case{"scores, channels first", {-4.f, 4.f}, first, 255},
                        Case{"scores of background", {4.f, -4.f}, first, 0}}) {
    // A new segmenter for each case keeps an earlier mask from influencing the next. In the
    // background case, a softmax over 0.9 and 0.1 would leave the person 0.31, about half a mask
    // instead of 0, so probabilities must be taken as they are.
    SelfieSegmenter segmenter(std::make_unique<FakeModel>(c.answer, c.output), false);
    const Bytes frame(32 * 32 * 4, 100);
    // 77 is no expected value, so a pixel left unwritten fails the test.
    Bytes mask(32 * 32, 77);
    ASSERT_TRUE(segmenter.run(frame.data(), 32, 32, mask.data()));
    EXPECT_THAT(mask, testing::Each(c.expected)) << c.name;
  }
  EXPECT_TRUE(outputLayout(2, 256, 256, 256, 256).channelsFirst);
  // A leading 9 is not taken for a channel count, unlike the 2 above.
  EXPECT_FALSE(outputLayout(9, 256, 256, 256, 256).channelsFirst);
  EXPECT_FALSE(outputLayout(256, 256, 1, 256, 256).channelsFirst);
}

TEST(Segmentation, AStillPictureAsksTheModelOnceInThirtyOneFrames) {
  auto owned =
      std::make_unique<FakeModel>(std::vector{0.9f}, SegmentationModel::Output{16, 16, 1, false});
  // The segmenter takes ownership below; this reference stays good for as long as the segmenter
  // lives.
  FakeModel& model = *owned;
  SelfieSegmenter segmenter(std::move(owned), false);
  Bytes frame(16 * 16 * 4, 100), mask(16 * 16);
  // The first frame runs the model and the next 30 reuse its result; the 32nd runs it again though
  // nothing changed.
  for (int i = 0; i < 31; ++i) segmenter.run(frame.data(), 16, 16, mask.data());
  EXPECT_EQ(model.runs, 1);
  segmenter.run(frame.data(), 16, 16, mask.data());
  EXPECT_EQ(model.runs, 2);
  std::ranges::fill(frame, std::uint8_t{10});
  segmenter.run(frame.data(), 16, 16, mask.data());
  EXPECT_EQ(model.runs, 3) << "a changed picture";
  EXPECT_FLOAT_EQ(model.firstInput, 10 * 2.5f / 255) << "a dark picture is made brighter";
}

TEST(Segmentation, MaskArithmetic) {
  EXPECT_EQ(maskValue(0.15f), 0);
  // Halfway between 0.15 and 0.45: 0.5 * 255 = 127.5, rounded up.
  EXPECT_EQ(maskValue(0.30f), 128);
  EXPECT_EQ(maskValue(0.45f), 255);
  // A gap of 100 brings the result close to the second value, while a gap of only 10 gives back
  // the first unchanged, so small flicker does not show.
  EXPECT_EQ(steadied(200, 100), 110);
  EXPECT_EQ(steadied(100, 200), 192);
  EXPECT_EQ(steadied(100, 110), 100);
  EXPECT_FLOAT_EQ(brightnessGain(10), 2.5f);
  EXPECT_FLOAT_EQ(brightnessGain(55), 2.0f);
  EXPECT_FLOAT_EQ(brightnessGain(120), 1.0f);
  EXPECT_EQ(withContrast(110), 0);
  EXPECT_EQ(withContrast(200), 255);
}

TEST(BackgroundModel, LearnsFirstThenSeesWhatIsNew) {
  BackgroundModel model;
  model.reset(5, 5);
  Bytes frame(5 * 5 * 4, 100), mask(25, 9);
  for (int i = 0; i < 45; ++i) ASSERT_FALSE(model.segment(frame.data(), mask.data()));
  // Pixel 12 is the centre of the 5 by 5 picture, and only its first channel changes.
  frame[12 * 4] += 30;
  ASSERT_TRUE(model.segment(frame.data(), mask.data()));
  EXPECT_THAT(mask, testing::Each(0)) << "30 is still background";
  // Neither channel differs by more than 30 alone, but together they make 31, which counts as new.
  frame[12 * 4 + 1] += 1;
  ASSERT_TRUE(model.segment(frame.data(), mask.data()));
  // The one changed pixel grows by a pixel on every side into a 3 by 3 block.
  const Bytes grown{0,   0, 0, 0,   0,   0,   255, 255, 255, 0, 0, 255, 255,
                    255, 0, 0, 255, 255, 255, 0,   0,   0,   0, 0, 0};
  EXPECT_EQ(mask, grown);
  model.learnAgain();
  EXPECT_FALSE(model.segment(frame.data(), mask.data()));
}

}  // namespace
}  // namespace native
