#include "native/background_engine/image_primitives.h"
#include "native/background_engine/compositing.h"
#include "native/background_engine/guided_upsample.h"
#include "native/pixels/bgra.h"
#include "native/pixels/row_kernels.h"

#include <gmock/gmock.h>

#include <random>

namespace native {
namespace {

using Bytes = std::vector<std::uint8_t>;

Bytes randomBytes(std::size_t count, unsigned seed) {
  std::mt19937 random(seed);
  Bytes bytes(count);
  for (auto& byte : bytes) byte = static_cast<std::uint8_t>(random());
  return bytes;
}

// Runs the work with the plain loops and with the widest ones of this machine.
template <typename Work>
void expectSamePixels(const char* what, Work work) {
  allowWideRows(false);
  const Bytes plain = work();
  allowWideRows(true);
  EXPECT_EQ(plain, work()) << what;
}

TEST(ImagePrimitives, ResizeKeepsTheFractionAtTheClampedEdge) {
  const Bytes row{0, 64, 128, 255};
  Bytes out(8);
  resizeBilinearGray(row.data(), 4, 1, out.data(), 8, 1);
  EXPECT_EQ(out, (Bytes{0, 32, 64, 96, 128, 192, 128, 192}));
}

TEST(ImagePrimitives, BlurSpreadsAndErosionShrinks) {
  Bytes dot(25, 0), scratch(25);
  dot[12] = 255;
  Bytes blurred = dot;
  boxBlur3Gray(blurred.data(), scratch.data(), 5, 5);
  const Bytes expected{0,  0, 0, 0,  0,  0,  28, 28, 28, 0, 0, 28, 28,
                       28, 0, 0, 28, 28, 28, 0,  0,  0,  0, 0, 0};
  EXPECT_EQ(blurred, expected);

  erode3Gray(dot.data(), scratch.data(), 5, 5);
  EXPECT_EQ(dot, Bytes(25, 0));
  Bytes full(25, 255);
  erode3Gray(full.data(), scratch.data(), 5, 5);
  EXPECT_EQ(full, Bytes(25, 255)) << "the border does not erode";

  Bytes narrow{1, 200, 3, 90, 5, 60};
  const Bytes before = narrow;
  boxBlur3Gray(narrow.data(), scratch.data(), 2, 3);
  EXPECT_EQ(narrow, before);
}

TEST(ImagePrimitives, CompositeBlendsEveryMaskValueExactly) {
  for (int mask = 0; mask < 256; ++mask) {
    for (int value = 0; value < 256; value += 5) {
      Bytes frame{static_cast<std::uint8_t>(value), 200, 255, 7};
      const Bytes behind{static_cast<std::uint8_t>(255 - value), 0, 255, 99};
      const auto m = static_cast<std::uint8_t>(mask);
      compositeOverBackground(frame.data(), behind.data(), &m, 1, 1);
      const int blue = (value * mask + (255 - value) * (255 - mask)) / 255;
      ASSERT_EQ(frame,
                (Bytes{static_cast<std::uint8_t>(blue), static_cast<std::uint8_t>(200 * mask / 255),
                       255, static_cast<std::uint8_t>(mask == 0 ? 99 : 7)}))
          << "mask " << mask << " value " << value;
    }
  }
}

TEST(ImagePrimitives, ColoursSurviveTheWayThroughPlanes) {
  struct Case {
    Bytes bgra;
    std::array<int, 3> yuv;
  };
  for (const auto& [bgra, yuv] :
       {Case{{0, 0, 0, 255}, {16, 128, 128}}, Case{{255, 255, 255, 255}, {235, 128, 128}},
        Case{{0, 0, 255, 255}, {82, 90, 240}}, Case{{255, 0, 0, 255}, {41, 240, 110}}}) {
    Bytes image;  // An odd size: the last column and row stand in for their missing neighbours.
    for (int i = 0; i < 15; ++i) image.insert(image.end(), bgra.begin(), bgra.end());
    const VideoFrame frame = bgraToI420(image.data(), 5, 3);
    for (const auto& [plane, count, value] :
         {std::tuple{frame.y, 15, yuv[0]}, {frame.u, 6, yuv[1]}, {frame.v, 6, yuv[2]}})
      EXPECT_THAT(std::vector<int>(plane, plane + count), testing::Each(value));
    Bytes back(image.size());
    i420ToBgra(frame, back.data());
    for (std::size_t i = 0; i < back.size(); ++i) ASSERT_NEAR(back[i], image[i], 3) << i;
  }
}

TEST(ImagePrimitives, WideAndPlainLoopsGiveTheSamePixels) {
  constexpr int width = 157, height = 61, pixels = width * height;
  const Bytes image = randomBytes(pixels * 4, 1), other = randomBytes(pixels * 4, 2);
  const Bytes gray = randomBytes(pixels, 3), small = randomBytes(40 * 30, 4);
  expectSamePixels("downscaled blur", [&] {
    Bytes out(image.size()), shrunk, scratch;
    downscaledBlur(image.data(), out.data(), width, height, 4, 3, shrunk, scratch);
    return out;
  });
  expectSamePixels("erosion", [&] {
    Bytes out = gray, scratch(gray.size());
    erode3Gray(out.data(), scratch.data(), width, height);
    return out;
  });
  expectSamePixels("compositing", [&] {
    Bytes out = image;
    compositeOverBackground(out.data(), other.data(), gray.data(), width, height);
    return out;
  });
  expectSamePixels("planes and back", [&] {
    Bytes out(image.size());
    i420ToBgra(bgraToI420(image.data(), width, height), out.data());
    return out;
  });
  expectSamePixels("guided upsampling", [&] {
    Bytes out(pixels);
    const Bytes mask = randomBytes(40 * 30, 5);
    GuidedUpsample().run(small.data(), mask.data(), 40, 30, gray.data(), out.data(), width, height);
    return out;
  });
}

TEST(ImagePrimitives, ABlurredSlopeHasNoSeamAtItsEdges) {
  constexpr int width = 320, height = 180;
  Bytes image(width * height * 4), out(image.size()), shrunk, scratch;
  for (int i = 0; i < width * height; ++i) {
    image[4 * i] = static_cast<std::uint8_t>(i % width * 255 / width);
    image[4 * i + 1] = static_cast<std::uint8_t>(i / width * 255 / height);
  }
  downscaledBlur(image.data(), out.data(), width, height, 14, 3, shrunk, scratch);
  for (int i = 0; i < width * height; ++i) {
    const int left = i % width > 0 ? i - 1 : i;
    const int above = i >= width ? i - width : i;
    ASSERT_GE(out[4 * i] + 1, out[4 * left]) << "column " << i % width;
    ASSERT_GE(out[4 * i + 1] + 1, out[4 * above + 1]) << "row " << i / width;
  }
}

TEST(ImagePrimitives, GuidedMaskFollowsTheEdgeOfTheFrame) {
  // The small mask ends at column 8 of 16; the frame's own edge lies at column 60 of 128.
  Bytes luma(16 * 16), mask(16 * 16), frame(128 * 128), out(128 * 128);
  for (int i = 0; i < 16 * 16; ++i) {
    luma[i] = i % 16 < 8 ? 220 : 30;
    mask[i] = i % 16 < 8 ? 255 : 0;
  }
  for (int i = 0; i < 128 * 128; ++i) frame[i] = i % 128 < 60 ? 220 : 30;
  GuidedUpsample().run(luma.data(), mask.data(), 16, 16, frame.data(), out.data(), 128, 128);
  EXPECT_GT(out[64 * 128 + 57], 220);
  EXPECT_LT(out[64 * 128 + 62], 40);
}

TEST(Backgrounds, PicturesAreCutToTheShapeOfTheFrame) {
  // Each pixel says where it came from: blue the column, green the row (in eighths).
  const auto picture = [](int width, int height) {
    Picture made{Bytes(static_cast<std::size_t>(width) * height * 4), width, height};
    for (int i = 0; i < width * height; ++i) {
      made.pixels[i * 4] = static_cast<std::uint8_t>(i % width / 8);
      made.pixels[i * 4 + 1] = static_cast<std::uint8_t>(i / width / 8);
    }
    return made;
  };
  Bytes out(640 * 480 * 4);
  coverFit(picture(1920, 1080), out.data(), 640, 480);
  EXPECT_EQ(out[0], 240 / 8);
  EXPECT_EQ(out[1], 0);
  EXPECT_NEAR(out[639 * 4], (1920 - 240) / 8, 1);
  coverFit(picture(1080, 1920), out.data(), 640, 480);
  EXPECT_EQ(out[0], 0);
  EXPECT_EQ(out[1], 555 / 8);
}

TEST(Backgrounds, GradientsStartAndTurnWhereTheyShould) {
  Bytes out(100 * 100 * 4);
  const auto pixel = [&](int x, int y) {
    const std::uint8_t* p = out.data() + (y * 100 + x) * 4;
    return std::array<int, 3>{p[2], p[1], p[0]};
  };
  drawPresetGradient("aurora", 100, 100, out.data());
  EXPECT_EQ(pixel(0, 0), (std::array<int, 3>{16, 35, 59}));
  EXPECT_THAT(pixel(55, 55)[1], testing::AllOf(testing::Ge(121), testing::Le(122)));
  const Bytes aurora = out;
  drawPresetGradient("moonlight", 100, 100, out.data());
  EXPECT_EQ(pixel(0, 0), (std::array<int, 3>{36, 58, 100})) << "unknown names draw sunrise";
  EXPECT_NE(out, aurora);
}

}  // namespace
}  // namespace native
