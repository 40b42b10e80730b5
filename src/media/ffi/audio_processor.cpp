#include "media/ffi/audio_processor.h"

namespace media::ffi {

namespace {

template <typename Request>
void fill(Request* request, const Handle& processor, const int16_t* samples, size_t count) {
  request->set_apm_handle(processor.id());
  request->set_data_ptr(reinterpret_cast<uint64_t>(samples));
  request->set_size(static_cast<uint32_t>(count * sizeof(int16_t)));
  request->set_sample_rate(soundRate);
  request->set_num_channels(1);
}

// The library ends the whole process over any other length.
bool isWholeSteps(size_t count) { return count > 0 && count % soundStep == 0; }

}  // namespace

AudioProcessor::AudioProcessor(const MicrophoneOptions& options) {
  pb::FfiRequest request;
  auto* const processor = request.mutable_new_apm();
  processor->set_echo_canceller_enabled(options.echoCancellation);
  processor->set_noise_suppression_enabled(options.noiseSuppression);
  processor->set_gain_controller_enabled(options.autoGainControl);
  processor->set_high_pass_filter_enabled(options.highPassFilter);
  processor_ = Handle(Library::instance().request(request).new_apm().apm().handle());
}

void AudioProcessor::clean(std::span<int16_t> captured) {
  if (!isWholeSteps(captured.size())) return;
  pb::FfiRequest request;
  fill(request.mutable_apm_process_stream(), processor_, captured.data(), captured.size());
  Library::instance().request(request);
}

void AudioProcessor::hear(AudioFrame played) {
  if (!isWholeSteps(played.size())) return;
  // The library writes into the samples it is given.
  std::vector<int16_t> copy(played.begin(), played.end());
  pb::FfiRequest request;
  fill(request.mutable_apm_process_reverse_stream(), processor_, copy.data(), copy.size());
  Library::instance().request(request);
}

}  // namespace media::ffi
