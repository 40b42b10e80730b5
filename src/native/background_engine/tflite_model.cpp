/*
 * Runs segmentation models with TensorFlow Lite and hands its loader out through one C function.
 * load() reads the file, builds an interpreter with the XNNPACK delegate, and falls back to the
 * built-in kernels if that fails. It then checks that input and output are four-dimensional float
 * tensors before wrapping everything in a TfLiteSegmentationModel. Handles own the C objects, so
 * each early return releases what was made so far.
 */
#include "native/background_engine/segmentation_model.h"
#include "native/background_engine/transpose_conv_bias_op.h"

#include <tensorflow/lite/c/c_api.h>

#include <cstdint>

// Exported by the library, which comes without headers for them.
extern "C" {
struct TfLiteXNNPackDelegateOptions {
  std::int32_t num_threads;
  std::uint32_t flags;
};
TfLiteXNNPackDelegateOptions TfLiteXNNPackDelegateOptionsDefault();
TfLiteDelegate* TfLiteXNNPackDelegateCreate(const TfLiteXNNPackDelegateOptions* options);
void TfLiteXNNPackDelegateDelete(TfLiteDelegate* delegate);
void TfLiteInterpreterOptionsAddCustomOp(TfLiteInterpreterOptions* options, const char* name,
                                         const TfLiteRegistration* registration,
                                         std::int32_t minVersion, std::int32_t maxVersion);
}

namespace native {
namespace {

// The function is a template argument, so the deleter holds no state and a handle is no larger
// than a pointer.
template <auto Delete>
struct Deleter {
  template <typename T>
  void operator()(T* handle) const {
    Delete(handle);
  }
};
using ModelHandle = std::unique_ptr<TfLiteModel, Deleter<TfLiteModelDelete>>;
using OptionsHandle =
    std::unique_ptr<TfLiteInterpreterOptions, Deleter<TfLiteInterpreterOptionsDelete>>;
using InterpreterHandle = std::unique_ptr<TfLiteInterpreter, Deleter<TfLiteInterpreterDelete>>;
using DelegateHandle = std::unique_ptr<TfLiteDelegate, Deleter<TfLiteXNNPackDelegateDelete>>;

// An interpreter with what it needs to live, in the order that takes it down safely.
struct Engine {
  // Members are destroyed in reverse: the interpreter goes first, and the delegate it uses must
  // outlive it.
  DelegateHandle delegate;
  OptionsHandle options;
  InterpreterHandle interpreter;
};

enum class Kernels { XnnPack, BuiltIn };

// Success shows only in a non-null interpreter, which then has its tensors allocated.
Engine makeEngine(const TfLiteModel* model, int threads, Kernels kernels, std::string& errorText) {
  Engine engine;
  engine.options.reset(TfLiteInterpreterOptionsCreate());
  TfLiteInterpreterOptionsSetNumThreads(engine.options.get(), threads);
  // The name must match the one stored in the model file, and both version bounds match the
  // registration's version 1. Options count only if set before the interpreter is created.
  TfLiteInterpreterOptionsAddCustomOp(engine.options.get(), "Convolution2DTransposeBias",
                                      transposeConvBiasRegistration(), 1, 1);
  if (kernels == Kernels::XnnPack) {
    // One thread: a second one saves no time worth having, and spins while it waits for work.
    TfLiteXNNPackDelegateOptions xnnPack = TfLiteXNNPackDelegateOptionsDefault();
    xnnPack.num_threads = 1;
    engine.delegate.reset(TfLiteXNNPackDelegateCreate(&xnnPack));
    // Returns without an interpreter and leaves errorText alone; the caller then tries the
    // built-in kernels.
    if (!engine.delegate) return engine;
    TfLiteInterpreterOptionsAddDelegate(engine.options.get(), engine.delegate.get());
  }
  engine.interpreter.reset(TfLiteInterpreterCreate(model, engine.options.get()));
  if (!engine.interpreter) {
    errorText = "failed to create TFLite interpreter";
  } else if (TfLiteInterpreterAllocateTensors(engine.interpreter.get()) != kTfLiteOk) {
    errorText = "TFLite AllocateTensors failed";
    // Dropped because callers test the interpreter alone, and one without tensors cannot run.
    engine.interpreter.reset();
  }
  return engine;
}

// Also rejects a null tensor. Passing it makes dimensions 1 to 3 readable and float the right
// element type for the copies in run().
bool isFloatPicture(const TfLiteTensor* tensor) {
  return tensor && TfLiteTensorNumDims(tensor) == 4 && TfLiteTensorType(tensor) == kTfLiteFloat32;
}

class TfLiteSegmentationModel : public SegmentationModel {
 public:
  TfLiteSegmentationModel(ModelHandle model, Engine engine, int inputWidth, int inputHeight,
                          Output output)
      : model_(std::move(model)),
        engine_(std::move(engine)),
        inputWidth_(inputWidth),
        inputHeight_(inputHeight),
        output_(output) {}

  int inputWidth() const override { return inputWidth_; }
  int inputHeight() const override { return inputHeight_; }
  Output output() const override { return output_; }

  bool run(const std::vector<float>& input, std::vector<float>& output) override {
    TfLiteInterpreter* interpreter = engine_.interpreter.get();
    // Both copies demand the exact byte size of the tensor, so a vector of another length gives
    // false. The chain stops at the first failure, before output is written.
    return TfLiteTensorCopyFromBuffer(TfLiteInterpreterGetInputTensor(interpreter, 0), input.data(),
                                      input.size() * sizeof(float)) == kTfLiteOk &&
           TfLiteInterpreterInvoke(interpreter) == kTfLiteOk &&
           TfLiteTensorCopyToBuffer(TfLiteInterpreterGetOutputTensor(interpreter, 0), output.data(),
                                    output.size() * sizeof(float)) == kTfLiteOk;
  }

 private:
  // Declared before engine_, so the interpreter is gone by the time the model is deleted.
  ModelHandle model_;
  Engine engine_;
  int inputWidth_;
  int inputHeight_;
  Output output_;
};

std::unique_ptr<SegmentationModel> load(const std::string& path, int threads,
                                        std::string& errorText) {
  ModelHandle model(TfLiteModelCreateFromFile(path.c_str()));
  if (!model) {
    errorText = "failed to load model: " + path;
    return nullptr;
  }
  Engine engine = makeEngine(model.get(), threads, Kernels::XnnPack, errorText);
  // Nothing in the first engine is running at this point, so it can be overwritten; the same model
  // serves both attempts.
  if (!engine.interpreter) engine = makeEngine(model.get(), threads, Kernels::BuiltIn, errorText);
  if (!engine.interpreter) return nullptr;

  const TfLiteTensor* input = TfLiteInterpreterGetInputTensor(engine.interpreter.get(), 0);
  if (!isFloatPicture(input)) {
    errorText = "unexpected model input tensor";
    return nullptr;
  }
  const TfLiteTensor* output = TfLiteInterpreterGetOutputTensor(engine.interpreter.get(), 0);
  if (!isFloatPicture(output)) {
    errorText = "unexpected model output tensor";
    return nullptr;
  }
  // The first attempt may have left a message although the second one worked.
  errorText.clear();
  // The input is read as batch, height, width, channels. With an input of [1, 144, 256, 3], an
  // output of [1, 2, 144, 256] counts as two channels, channels first.
  const int height = TfLiteTensorDim(input, 1);
  const int width = TfLiteTensorDim(input, 2);
  const SegmentationModel::Output layout =
      outputLayout(TfLiteTensorDim(output, 1), TfLiteTensorDim(output, 2),
                   TfLiteTensorDim(output, 3), width, height);
  return std::make_unique<TfLiteSegmentationModel>(std::move(model), std::move(engine), width,
                                                   height, layout);
}

}  // namespace

}  // namespace native

// Behind its C name, so that it can be found by it.
extern "C" native::LoadModel* palvoraLoadSegmentationModel() { return native::load; }
