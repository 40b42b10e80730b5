// The operator "Convolution2DTransposeBias" of some segmentation models: enlarges a feature map by
// its strides and adds a bias to each output channel.
#pragma once

#include <tensorflow/lite/c/common.h>

namespace native {

const TfLiteRegistration* transposeConvBiasRegistration();

TfLiteStatus transposeConvBiasPrepare(TfLiteContext* context, TfLiteNode* node);
TfLiteStatus transposeConvBiasEval(TfLiteContext* context, TfLiteNode* node);

}  // namespace native
