// Answers the application's calls on "mondara/background_effects": puts a processor between a
// camera track and a new track that the application publishes in its place.
#pragma once

#include "native/background_engine/background_effect_processor.h"
#include "native/channel/channel_reply.h"

#include <map>

namespace native {

class BackgroundEffectsChannel {
 public:
  static constexpr const char* name = "mondara/background_effects";

  // Tells whether people can be found in pictures, or why not.
  using ModelProbe = std::function<bool(std::string& errorText)>;

  explicit BackgroundEffectsChannel(MediaTracks& tracks);
  BackgroundEffectsChannel(MediaTracks& tracks, ModelProbe probe);
  ~BackgroundEffectsChannel();

  // Methods "isSupported", "applyEffect" and "clearEffect"; one thread only.
  ChannelReply handle(const QString& method, const QVariant& arguments);

  bool isSupported() const;
  ChannelReply apply(const std::string& trackId, const std::string& processedTrackId,
                     const EffectSettings& settings);
  ChannelReply clear(const std::string& trackId, const std::string& processedTrackId);

 private:
  std::shared_ptr<VideoSink> outputTrack(const std::string& processedTrackId);

  MediaTracks& tracks_;
  const ModelProbe probe_;
  std::map<std::string, std::shared_ptr<VideoSink>> outputs_;
  std::map<std::string, std::unique_ptr<BackgroundEffectProcessor>> processors_;
};

}  // namespace native
