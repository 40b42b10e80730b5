/*
 * Implements a transposed convolution with bias as a TensorFlow Lite custom operator. Prepare
 * checks the tensors and parameters and sizes the output; Eval relies on those checks, fills the
 * output with the bias and adds each input pixel's weighted kernel onto it. Both derive the
 * padding through totalPadding, so the computed shape and the offsets agree.
 */
#include "native/background_engine/transpose_conv_bias_op.h"

#include <algorithm>
#include <cstdint>
#include <cstring>

namespace native {
namespace {

// Copied byte for byte from the model's custom data, so order and width of the fields are fixed.
struct Parameters {
  std::int32_t padding = 0;
  std::int32_t strideWidth = 1;
  std::int32_t strideHeight = 1;
};

constexpr std::int32_t samePadding = 1;

// Serves as a check that at least 12 bytes are there. The pointer may be misaligned, so the values
// are read through readParameters.
const Parameters* parametersOf(const TfLiteNode* node) {
  const auto* params = static_cast<const Parameters*>(node->custom_initial_data);
  return node->custom_initial_data_size >= static_cast<int>(sizeof(Parameters)) ? params : nullptr;
}

Parameters readParameters(const TfLiteNode* node) {
  Parameters params;
  std::memcpy(&params, node->custom_initial_data, sizeof params);  // The model does not align it.
  return params;
}

struct Padding {
  int height = 0;
  int width = 0;
};

// The rows and columns to cut from the full result. With 16 input rows, kernel 4 and stride 2 this
// is 4 - 15 % 2 - 1 = 2, and the output has 15 * 2 + 4 - 2 = 32 rows. Other padding modes cut
// nothing.
Padding totalPadding(const TfLiteTensor* input, const TfLiteTensor* weights,
                     const Parameters& params) {
  if (params.padding != samePadding) return {};
  const auto along = [&](int axis, int stride) {
    return std::max(0, weights->dims->data[axis] - (input->dims->data[axis] - 1) % stride - 1);
  };
  return {along(1, params.strideHeight), along(2, params.strideWidth)};
}

// Eight sums side by side, which the compiler keeps in one vector.
float dot(const float* a, const float* b, int count) {
  float sums[8] = {};
  int i = 0;
  // For 19 values, 16 go through the lanes and the last 3 through the loop below. The order of
  // additions affects float rounding, so regrouping them can change results slightly.
  for (; i + 8 <= count; i += 8)
    for (int lane = 0; lane < 8; ++lane) sums[lane] += a[i + lane] * b[i + lane];
  float sum =
      ((sums[0] + sums[4]) + (sums[1] + sums[5])) + ((sums[2] + sums[6]) + (sums[3] + sums[7]));
  for (; i < count; ++i) sum += a[i] * b[i];
  return sum;
}

}  // namespace

TfLiteStatus transposeConvBiasPrepare(TfLiteContext* context, TfLiteNode* node) {
  TF_LITE_ENSURE_EQ(context, node->inputs->size, 3);
  TF_LITE_ENSURE_EQ(context, node->outputs->size, 1);
  const TfLiteTensor* input = &context->tensors[node->inputs->data[0]];
  const TfLiteTensor* weights = &context->tensors[node->inputs->data[1]];
  const TfLiteTensor* bias = &context->tensors[node->inputs->data[2]];
  TfLiteTensor* output = &context->tensors[node->outputs->data[0]];
  TF_LITE_ENSURE_EQ(context, input->dims->size, 4);
  TF_LITE_ENSURE_EQ(context, weights->dims->size, 4);
  TF_LITE_ENSURE_EQ(context, bias->dims->size, 1);
  TF_LITE_ENSURE_EQ(context, input->type, kTfLiteFloat32);
  TF_LITE_ENSURE_EQ(context, output->type, kTfLiteFloat32);
  TF_LITE_ENSURE_EQ(context, weights->type, kTfLiteFloat32);
  TF_LITE_ENSURE_EQ(context, bias->type, kTfLiteFloat32);
  // Weights are laid out as output channel, kernel row, kernel column, input channel. The last
  // must match the input's channels, and the bias needs one value per output channel.
  TF_LITE_ENSURE_EQ(context, input->dims->data[3], weights->dims->data[3]);
  TF_LITE_ENSURE_EQ(context, weights->dims->data[0], bias->dims->data[0]);
  const Parameters* params = parametersOf(node);
  TF_LITE_ENSURE(context, params != nullptr);

  const Parameters values = readParameters(node);
  const Padding padding = totalPadding(input, weights, values);
  TfLiteIntArray* shape = TfLiteIntArrayCreate(4);
  shape->data[0] = input->dims->data[0];
  shape->data[1] =
      (input->dims->data[1] - 1) * values.strideHeight + weights->dims->data[1] - padding.height;
  shape->data[2] =
      (input->dims->data[2] - 1) * values.strideWidth + weights->dims->data[2] - padding.width;
  shape->data[3] = weights->dims->data[0];
  // ResizeTensor takes ownership of the shape, so it is not freed here.
  return context->ResizeTensor(context, output, shape);
}

TfLiteStatus transposeConvBiasEval(TfLiteContext* context, TfLiteNode* node) {
  const TfLiteTensor* input = &context->tensors[node->inputs->data[0]];
  const TfLiteTensor* weights = &context->tensors[node->inputs->data[1]];
  const TfLiteTensor* bias = &context->tensors[node->inputs->data[2]];
  TfLiteTensor* output = &context->tensors[node->outputs->data[0]];
  if (input->type != kTfLiteFloat32) {
    context->ReportError(context, "TransposeConvBias: type %d not supported.", input->type);
    return kTfLiteError;
  }
  const Parameters params = readParameters(node);
  const Padding padding = totalPadding(input, weights, params);
  // When the padding is odd, the smaller half is cut at the top and left: a total of 1 gives 0
  // there and drops the last row or column.
  const int top = padding.height / 2, left = padding.width / 2;
  const int batches = input->dims->data[0], inHeight = input->dims->data[1];
  const int inWidth = input->dims->data[2], inChannels = input->dims->data[3];
  const int kernelHeight = weights->dims->data[1], kernelWidth = weights->dims->data[2];
  const int outHeight = output->dims->data[1], outWidth = output->dims->data[2];
  const int outChannels = output->dims->data[3];

  float* pixel = output->data.f;
  // Must come before the sums: it overwrites old content, and everything after only adds.
  for (int i = 0; i < batches * outHeight * outWidth; ++i, pixel += outChannels)
    std::copy_n(bias->data.f, outChannels, pixel);

  const float* from = input->data.f;
  // Batches and rows share one loop, so `from` walks the input once from start to end in memory
  // order.
  for (int row = 0; row < batches * inHeight; ++row) {
    const int batch = row / inHeight, i = row % inHeight;
    for (int j = 0; j < inWidth; ++j, from += inChannels) {
      // Each tap is one kernel position, counted row by row; with a width of 4, tap 6 is row 1,
      // column 2.
      for (int tap = 0; tap < kernelHeight * kernelWidth; ++tap) {
        const int y = i * params.strideHeight + tap / kernelWidth - top;
        const int x = j * params.strideWidth + tap % kernelWidth - left;
        // Taps in the cut border have no output pixel. With top 1, tap row 0 of input row 0 falls
        // on y = -1.
        if (y < 0 || y >= outHeight || x < 0 || x >= outWidth) continue;
        float* to = output->data.f + ((batch * outHeight + y) * outWidth + x) * outChannels;
        for (int channel = 0; channel < outChannels; ++channel) {
          // Start of the weights for this output channel and tap: with a 2 by 2 kernel and 16
          // input channels, channel 1 and tap 3 begin at (4 + 3) * 16 = 112.
          const int kernel = (channel * kernelHeight * kernelWidth + tap) * inChannels;
          to[channel] += dot(from, weights->data.f + kernel, inChannels);
        }
      }
    }
  }
  return kTfLiteOk;
}

const TfLiteRegistration* transposeConvBiasRegistration() {
  static const TfLiteRegistration registration = [] {
    // Zeroed first, so the callbacks not set here stay null. The static object keeps the returned
    // pointer valid for the options that receive it.
    TfLiteRegistration made{};
    made.prepare = transposeConvBiasPrepare;
    made.invoke = transposeConvBiasEval;
    made.custom_name = "Convolution2DTransposeBias";
    made.version = 1;
    return made;
  }();
  return &registration;
}

}  // namespace native
