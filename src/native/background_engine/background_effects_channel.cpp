/*
 * Puts background effects on camera tracks when the application asks for them by method name.
 * handle checks the arguments and passes them to apply or clear. apply joins a camera track, a
 * processor and an output track, and answers with the id of the output track; clear undoes this.
 * Two maps carry the state between calls: processors_ is keyed by the camera track's id, outputs_
 * by the processed track's id, so both ids are needed to take an effect down completely.
 */
#include "native/background_engine/background_effects_channel.h"

#include "native/background_engine/effect_log.h"
#include "native/background_engine/segmentation.h"

namespace native {
namespace {

ChannelReply customTrack(const std::string& id) {
  return ChannelReply::success(
      QVariantMap{{QStringLiteral("kind"), QStringLiteral("customTrack")},
                  {QStringLiteral("trackId"), QString::fromStdString(id)}});
}

}  // namespace

BackgroundEffectsChannel::BackgroundEffectsChannel(MediaTracks& tracks)
    : BackgroundEffectsChannel(tracks, isSegmentationModelAvailable) {}

BackgroundEffectsChannel::BackgroundEffectsChannel(MediaTracks& tracks, ModelProbe probe)
    : tracks_(tracks), probe_(std::move(probe)) {}

BackgroundEffectsChannel::~BackgroundEffectsChannel() = default;

ChannelReply BackgroundEffectsChannel::handle(const QString& method, const QVariant& arguments) {
  // Answered before the arguments are checked, so this method works without a map.
  if (method == QLatin1String("isSupported")) return ChannelReply::success(isSupported());
  if (!isMap(arguments)) return ChannelReply::error("invalid_args", "Expected a map argument");

  const QVariantMap map = arguments.toMap();
  const std::string trackId = textOf(map, "trackId");
  const std::string processedTrackId = textOf(map, "processedTrackId");
  if (method == QLatin1String("applyEffect")) {
    const QVariant effect = map.value(QStringLiteral("effect"));
    if (trackId.empty() || !isMap(effect))
      return ChannelReply::error("invalid_args", "Missing trackId or effect");
    return apply(trackId, processedTrackId, parseEffectSettings(effect.toMap()));
  }
  if (method == QLatin1String("clearEffect")) {
    if (trackId.empty()) return ChannelReply::error("invalid_args", "Missing trackId");
    return clear(trackId, processedTrackId);
  }
  return ChannelReply::notImplemented();
}

bool BackgroundEffectsChannel::isSupported() const { return tracks_.isReady(); }

ChannelReply BackgroundEffectsChannel::apply(const std::string& trackId,
                                             const std::string& processedTrackId,
                                             const EffectSettings& settings) {
  logEffect("info", "applyEffect: track '" + trackId + "' processed '" + processedTrackId +
                        "' kind " + std::to_string(static_cast<int>(settings.kind)));
  if (!tracks_.isReady())
    return ChannelReply::error("webrtc_not_ready", "fendra_webrtc plugin not initialised");
  // Without this check an effect's own output could be fed into a second processor as if it were a
  // camera.
  if (outputs_.contains(trackId))
    return ChannelReply::error("invalid_track", "Refusing to process an effect output track");
  const MediaTrack track = tracks_.track(trackId);
  if (!track) return ChannelReply::error("track_not_found", "Camera track not found");
  if (!track.video) return ChannelReply::error("invalid_track", "Track is not a video track");

  // A track that already has a processor keeps it and just gets the new settings. As this stands
  // before the test for None, a running processor receives None as a setting and stays attached
  // until it is cleared.
  if (const auto running = processors_.find(trackId); running != processors_.end()) {
    running->second->updateSettings(settings);
    return customTrack(processedTrackId);
  }
  if (settings.kind == EffectKind::None) return clear(trackId, processedTrackId);

  std::string reason;
  // Asked before the output track is made, so a missing model leaves no new track behind. Changing
  // the settings of a running processor doesn't get this far.
  if (!probe_(reason))
    return ChannelReply::error("model_unavailable",
                               "Segmentation model could not be loaded: " + reason);
  const std::shared_ptr<VideoSink> output = outputTrack(processedTrackId);
  if (!output)
    return ChannelReply::error(
        "no_virtual_camera", "Custom video source unavailable (libwebrtc m144.7559.02+ required).");

  processors_[trackId] = std::make_unique<BackgroundEffectProcessor>(track.video, settings, output);
  logEffect("info", "processor attached to camera track '" + trackId + "' (custom source)");
  return customTrack(processedTrackId);
}

ChannelReply BackgroundEffectsChannel::clear(const std::string& trackId,
                                             const std::string& processedTrackId) {
  logEffect("info", "clearEffect: track '" + trackId + "' processed '" + processedTrackId + "'");
  // Dropping the map's entry destroys the processor, and this happens before its output track is
  // removed.
  processors_.erase(trackId);
  // erase returns 0 for an id that outputs_ doesn't hold, so a track not made by this class stays
  // where it is. Clearing a second time therefore just succeeds.
  if (outputs_.erase(processedTrackId) > 0 && tracks_.isReady())
    tracks_.removeVideoTrack(processedTrackId);
  return ChannelReply::success();
}

std::shared_ptr<VideoSink> BackgroundEffectsChannel::outputTrack(
    const std::string& processedTrackId) {
  if (processedTrackId.empty()) return nullptr;
  if (const auto known = outputs_.find(processedTrackId); known != outputs_.end())
    return known->second;
  std::shared_ptr<VideoSink> output = tracks_.createVideoTrack(processedTrackId);
  if (!output) {
    logEffect("warn", "no video track could be made for '" + processedTrackId + "'");
    return nullptr;
  }
  logEffect("info", "custom track '" + processedTrackId + "' registered");
  return outputs_[processedTrackId] = output;
}

}  // namespace native
