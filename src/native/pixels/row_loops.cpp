// Compiled once for each instruction set, under the name in ROW_LOOPS. Nothing here may use inline
// functions of other headers: the linker would keep one copy, maybe the one this machine cannot
// run. The loops are written so that the compiler turns them into vector instructions.
#include "native/pixels/row_kernels.h"

namespace native {
namespace {

using Byte = std::uint8_t;
using Word = std::uint16_t;
using Pixel = std::uint32_t __attribute__((may_alias));

inline int clampByte(int value) { return value < 0 ? 0 : value > 255 ? 255 : value; }

// __restrict is a promise by the caller, here and below: the output must not overlap an input.
void average3(const Byte* __restrict a, const Byte* __restrict b, const Byte* __restrict c,
              Byte* __restrict out, int count) {
  for (int i = 0; i < count; ++i) {
    const Word sum = static_cast<Word>(a[i] + b[i] + c[i] + 1);
    // 21846 / 65536 is a hair over a third, and for sums up to 766 the result is still the exact
    // quotient. For 10, 11 and 12 the sum is 34, and 34 * 21846 >> 16 gives 11.
    out[i] = static_cast<Byte>(static_cast<Word>((sum * 21846u) >> 16));
  }
}

void minimum3(const Byte* __restrict a, const Byte* __restrict b, const Byte* __restrict c,
              Byte* __restrict out, int count) {
  for (int i = 0; i < count; ++i) {
    const Byte lower = a[i] < b[i] ? a[i] : b[i];
    out[i] = lower < c[i] ? lower : c[i];
  }
}

void blend(const Word* __restrict top, const Word* __restrict bottom, unsigned weight,
           Byte* __restrict out, int count) {
  // The weight runs from 0 to 256; beyond that this unsigned difference would wrap. The words
  // carry bytes times 256: 25600 and 51200 (100 and 200) at weight 64 give 125.
  const unsigned rest = 256 - weight;
  for (int i = 0; i < count; ++i)
    out[i] = static_cast<Byte>((top[i] * rest + bottom[i] * weight + 32768u) >> 16);
}

void luma(const Byte* __restrict bgra, Byte* __restrict out, int width) {
  // Read as one word, which takes a little-endian processor: blue is the lowest byte, then green,
  // red and alpha.
  const auto* __restrict pixels = reinterpret_cast<const Pixel*>(bgra);
  for (int x = 0; x < width; ++x) {
    const std::uint32_t p = pixels[x];
    // The weights add up to 8, so white stays 255 and nothing overflows the byte.
    out[x] = static_cast<Byte>(((p & 255) + 5 * ((p >> 8) & 255) + 2 * ((p >> 16) & 255)) >> 3);
  }
}

// x / 255 for every product of two bytes, without a division.
inline std::uint32_t by255(std::uint32_t x) { return (x + 1 + (x >> 8)) >> 8; }

void composite(Byte* __restrict frame, const Byte* __restrict background,
               const Byte* __restrict mask, int width) {
  auto* __restrict out = reinterpret_cast<Pixel*>(frame);
  const auto* __restrict behind = reinterpret_cast<const Pixel*>(background);
  for (int x = 0; x < width; ++x) {
    // m and n add up to 255, so a blended sum is at most 255 * 255. Mask 128 over 200 and 100
    // gives 25600 + 12700 = 38300, which by255() turns into 150.
    const std::uint32_t f = out[x], b = behind[x], m = mask[x], n = 255 - m;
    const std::uint32_t blue = by255((f & 255) * m + (b & 255) * n);
    const std::uint32_t green = by255(((f >> 8) & 255) * m + ((b >> 8) & 255) * n);
    const std::uint32_t red = by255(((f >> 16) & 255) * m + ((b >> 16) & 255) * n);
    // Alpha is not blended: it is the background's only where the mask is 0, otherwise the
    // frame's.
    const std::uint32_t alpha = (m == 0 ? b : f) & 0xff000000u;
    out[x] = blue | green << 8 | red << 16 | alpha;
  }
}

void toLuma(const Byte* __restrict bgra, Byte* __restrict y, int width) {
  const auto* __restrict pixels = reinterpret_cast<const Pixel*>(bgra);
  for (int x = 0; x < width; ++x) {
    const std::uint32_t p = pixels[x];
    // Black gives 128 >> 8 = 0 and thus 16; white gives 56228 >> 8 = 219 and thus 235. No clamp is
    // needed.
    const std::uint32_t sum =
        66 * ((p >> 16) & 255) + 129 * ((p >> 8) & 255) + 25 * (p & 255) + 128;
    y[x] = static_cast<Byte>((sum >> 8) + 16);
  }
}

void toChroma(const Byte* __restrict row, const Byte* __restrict next, Byte* __restrict u,
              Byte* __restrict v, int pairs) {
  const auto* __restrict upper = reinterpret_cast<const Pixel*>(row);
  const auto* __restrict lower = reinterpret_cast<const Pixel*>(next);
  // Blue and red are summed together, each in its own half of the word.
  constexpr std::uint32_t blueAndRed = 0x00ff00ff;
  for (int i = 0; i < pairs; ++i) {
    const std::uint32_t a = upper[2 * i], b = upper[2 * i + 1];
    const std::uint32_t c = lower[2 * i], d = lower[2 * i + 1];
    // Four bytes add up to 1020 at most, so the blue sum cannot run over into the red half.
    const std::uint32_t sum =
        (a & blueAndRed) + (b & blueAndRed) + (c & blueAndRed) + (d & blueAndRed);
    const int blue = static_cast<int>((sum & 0xffff) >> 2);
    // 16 bits bring the red sum down, 2 more divide it by four.
    const int red = static_cast<int>(sum >> 18);
    const int green = static_cast<int>(
        (((a >> 8) & 255) + ((b >> 8) & 255) + ((c >> 8) & 255) + ((d >> 8) & 255)) >> 2);
    // The weights cancel out, so any grey gives 128; pure blue gives (28560 + 128 >> 8) + 128 =
    // 240. The sum can be negative, and the shift then rounds down.
    u[i] = static_cast<Byte>(clampByte(((112 * blue - 74 * green - 38 * red + 128) >> 8) + 128));
    v[i] = static_cast<Byte>(clampByte(((112 * red - 94 * green - 18 * blue + 128) >> 8) + 128));
  }
}

void toBgra(const Byte* __restrict y, const Byte* __restrict u, const Byte* __restrict v,
            Byte* __restrict bgra, int width) {
  auto* __restrict out = reinterpret_cast<Pixel*>(bgra);
  for (int x = 0; x < width; ++x) {
    // Stretches 16 to 235 over the full range: 235 gives 65390 >> 8 = 255 without colour. Values
    // outside, such as 255 with its 278, are why the results are clamped.
    const int light = 298 * (y[x] - 16) + 128;
    const int cb = u[x] - 128, cr = v[x] - 128;
    const int blue = clampByte((light + 516 * cb) >> 8);
    const int green = clampByte((light - 100 * cb - 208 * cr) >> 8);
    const int red = clampByte((light + 409 * cr) >> 8);
    out[x] = static_cast<std::uint32_t>(blue | green << 8 | red << 16) | 0xff000000u;
  }
}

void twice(const Byte* __restrict in, Byte* __restrict out, int count) {
  // An odd count would leave the last byte unwritten, so i420ToBgra() rounds its width up.
  for (int i = 0; i < count / 2; ++i) {
    out[2 * i] = in[i];
    out[2 * i + 1] = in[i];
  }
}

void guide(const float* __restrict aTop, const float* __restrict aBottom,
           const float* __restrict bTop, const float* __restrict bBottom, float weight,
           const Byte* __restrict luma, Byte* __restrict out, int width) {
  for (int x = 0; x < width; ++x) {
    const float a = aTop[x] + (aBottom[x] - aTop[x]) * weight;
    const float b = bTop[x] + (bBottom[x] - bTop[x]) * weight;
    // luma runs to 255 while b is on a scale of 0 to 1, hence the factor. The clamps come before
    // the cast because the result has to fit a byte; fractions are cut off, not rounded.
    float value = a * static_cast<float>(luma[x]) + 255.0f * b;
    value = value < 0.0f ? 0.0f : value;
    value = value > 255.0f ? 255.0f : value;
    out[x] = static_cast<Byte>(static_cast<int>(value));
  }
}

}  // namespace

// Without extern a constant at this level would be invisible to row_kernels.cpp.
extern const RowKernels ROW_LOOPS;
// The order must be that of the fields in RowKernels. Some share a signature, such as average3 and
// minimum3, so the compiler would accept a swap.
const RowKernels ROW_LOOPS = {average3, minimum3, blend,  luma,  composite,
                              toLuma,   toChroma, toBgra, twice, guide};

}  // namespace native
