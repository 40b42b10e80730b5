#include "native/background_engine/transpose_conv_bias_op.h"

#include <gmock/gmock.h>

#include <cstdarg>

namespace native {
namespace {

// Stands in for the interpreter: three inputs, one output and what the operator reported.
class Interpreter {
 public:
  // The context and node point into this object, so it must stay where it is and not be copied; a
  // copy would also free the same arrays twice.
  Interpreter(std::vector<int> input, std::vector<int> weights, std::vector<int> bias,
              std::array<std::int32_t, 3> params)
      : params_(params) {
    // The output starts out empty and gets its real shape only when prepare() asks for a resize.
    const std::vector<int> shapes[] = {input, weights, bias, {0, 0, 0, 0}};
    for (int i = 0; i < 4; ++i) {
      tensors_[i] = {};
      tensors_[i].type = kTfLiteFloat32;
      setShape(tensors_[i], shapes[i]);
    }
    context_.tensors = tensors_;
    context_.impl_ = this;
    context_.ReportError = report;
    // The callback owns the shape it is handed, so it copies the numbers and then frees the array.
    context_.ResizeTensor = [](TfLiteContext* context, TfLiteTensor* tensor,
                               TfLiteIntArray* shape) {
      static_cast<Interpreter*>(context->impl_)
          ->setShape(*tensor, std::vector<int>(shape->data, shape->data + shape->size));
      TfLiteIntArrayFree(shape);
      return kTfLiteOk;
    };
    node_.inputs = TfLiteIntArrayCreate(3);
    for (int i = 0; i < 3; ++i) node_.inputs->data[i] = i;
    node_.outputs = TfLiteIntArrayCreate(1);
    node_.outputs->data[0] = 3;
    node_.custom_initial_data = params_.data();
    node_.custom_initial_data_size = sizeof params_;
  }
  ~Interpreter() {
    for (TfLiteTensor& tensor : tensors_) TfLiteIntArrayFree(tensor.dims);
    TfLiteIntArrayFree(node_.inputs);
    TfLiteIntArrayFree(node_.outputs);
  }

  TfLiteStatus prepare() { return transposeConvBiasPrepare(&context_, &node_); }
  TfLiteStatus run() { return transposeConvBiasEval(&context_, &node_); }
  // Change the samples in place only: the tensor holds a raw pointer into this vector, which a
  // resize could leave dangling.
  std::vector<float>& values(int tensor) { return values_[tensor]; }
  std::vector<int> outputShape() const {
    return {tensors_[3].dims->data, tensors_[3].dims->data + tensors_[3].dims->size};
  }
  TfLiteTensor& tensor(int index) { return tensors_[index]; }
  TfLiteNode& node() { return node_; }

  std::string error;

 private:
  // Static because the context takes a plain C function; the object comes back through impl_. A
  // later report replaces the earlier one.
  static void report(TfLiteContext* context, const char* format, ...) {
    char text[512];
    va_list values;
    va_start(values, format);
    std::vsnprintf(text, sizeof text, format, values);
    va_end(values);
    static_cast<Interpreter*>(context->impl_)->error = text;
  }

  void setShape(TfLiteTensor& tensor, const std::vector<int>& shape) {
    if (tensor.dims) TfLiteIntArrayFree(tensor.dims);
    tensor.dims = TfLiteIntArrayCreate(static_cast<int>(shape.size()));
    std::size_t count = 1;
    for (std::size_t i = 0; i < shape.size(); ++i) count *= tensor.dims->data[i] = shape[i];
    // The tensor's place in the array picks its storage, so only elements of tensors_ may be
    // passed. Assigning may move the samples, hence the pointer is set afresh afterwards.
    auto& values = values_[&tensor - tensors_];
    values.assign(count, 0.0f);
    tensor.data.f = values.data();
  }

  std::array<std::int32_t, 3> params_;
  TfLiteTensor tensors_[4] = {};
  std::vector<float> values_[4];
  TfLiteContext context_{};
  TfLiteNode node_{};
};

TEST(TransposeConvBias, EveryInputFillsItsOwnBlock) {
  // Stride and kernel are both 2, so the blocks touch without overlapping: (2 - 1) * 2 + 2 = 4
  // pixels a side. Each holds its input times 1 plus the bias of 0.5.
  Interpreter op({1, 2, 2, 1}, {1, 2, 2, 1}, {1}, {0, 2, 2});
  ASSERT_EQ(op.prepare(), kTfLiteOk);
  EXPECT_EQ(op.outputShape(), (std::vector{1, 4, 4, 1}));
  std::ranges::copy(std::array{1.f, 2.f, 3.f, 4.f}, op.values(0).begin());
  std::ranges::fill(op.values(1), 1.f);
  op.values(2)[0] = 0.5f;
  ASSERT_EQ(op.run(), kTfLiteOk);
  EXPECT_EQ(op.values(3), (std::vector{1.5f, 1.5f, 2.5f, 2.5f, 1.5f, 1.5f, 2.5f, 2.5f, 3.5f, 3.5f,
                                       4.5f, 4.5f, 3.5f, 3.5f, 4.5f, 4.5f}));
}

TEST(TransposeConvBias, SamePaddingCutsTheBorderAndMixesChannels) {
  Interpreter op({2, 16, 16, 9}, {3, 4, 4, 9}, {3}, {1, 2, 2});
  ASSERT_EQ(op.prepare(), kTfLiteOk);
  // Uncut, a side would be (16 - 1) * 2 + 4 = 34; losing one pixel at each edge leaves 32.
  ASSERT_EQ(op.outputShape(), (std::vector{2, 32, 32, 3}));
  // One lit input pixel of the second batch, one weight of the third channel, at tap (3, 0).
  op.values(0)[((16 + 5) * 16 + 7) * 9 + 8] = 2.f;
  op.values(1)[((2 * 4 + 3) * 4 + 0) * 9 + 8] = 10.f;
  ASSERT_EQ(op.run(), kTfLiteOk);
  // Row 5 * 2 + 3 - 1 = 12 and column 7 * 2 + 0 - 1 = 13 of the second batch, third channel; the -
  // 1 is the cut border. The value is 2 * 10, and everything else must stay 0.
  const std::size_t expected = ((32 + 5 * 2 + 3 - 1) * 32 + 7 * 2 - 1) * 3 + 2;
  for (std::size_t i = 0; i < op.values(3).size(); ++i)
    ASSERT_EQ(op.values(3)[i], i == expected ? 20.f : 0.f) << i;
}

TEST(TransposeConvBias, RefusesWhatDoesNotFit) {
  Interpreter channels({1, 4, 4, 8}, {1, 2, 2, 16}, {1}, {0, 2, 2});
  EXPECT_EQ(channels.prepare(), kTfLiteError);
  EXPECT_THAT(channels.error,
              testing::HasSubstr("input->dims->data[3] != weights->dims->data[3] (8 != 16)"));

  Interpreter integers({1, 4, 4, 8}, {1, 2, 2, 8}, {1}, {0, 2, 2});
  // The type is changed after construction, so shapes and storage remain valid and only the type
  // can be refused.
  integers.tensor(0).type = kTfLiteInt32;
  EXPECT_EQ(integers.prepare(), kTfLiteError);
  EXPECT_THAT(integers.error, testing::HasSubstr("input->type != kTfLiteFloat32 (2 != 1)"));
  // Evaluation checks the type by itself and does not rely on prepare() having refused it.
  EXPECT_EQ(integers.run(), kTfLiteError);
  EXPECT_EQ(integers.error, "TransposeConvBias: type 2 not supported.");

  Interpreter parameters({1, 4, 4, 8}, {1, 2, 2, 8}, {1}, {0, 2, 2});
  parameters.node().custom_initial_data = nullptr;
  EXPECT_EQ(parameters.prepare(), kTfLiteError);
  EXPECT_THAT(parameters.error, testing::HasSubstr("params != nullptr was not true."));
}

}  // namespace
}  // namespace native
