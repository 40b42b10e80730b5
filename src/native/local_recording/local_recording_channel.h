// Answers the application's calls on "mondara/local_recording": records the meeting into an MP4
// file in the user's Videos folder.
#pragma once

#include "native/channel/channel_reply.h"
#include "native/local_recording/local_recorder.h"
#include "native/local_recording/recording_taps.h"

#include <QFuture>

namespace native {

class LocalRecordingChannel {
 public:
  static constexpr const char* name = "mondara/local_recording";

  explicit LocalRecordingChannel(const MediaTracks& tracks, std::shared_ptr<RecordingClock> clock =
                                                                std::make_shared<RecordingClock>());
  ~LocalRecordingChannel();  // Finishes the file of a running recording.

  // Everything but "prepare" and "stop" is answered at once; "prepare" when FFmpeg has told what it
  // can, "stop" when the file is complete, from other threads. Call from one thread only.
  QFuture<ChannelReply> handle(const QString& method, const QVariant& arguments);

  bool isSupported() const;
  QFuture<ChannelReply> prepare(const QVariantMap& arguments);
  ChannelReply start(const QVariantMap& arguments);
  ChannelReply setBitmap(const QVariantMap& arguments);
  ChannelReply updateScene(const QVariantMap& arguments);
  ChannelReply pause();
  ChannelReply resume();
  ChannelReply abort();
  QFuture<ChannelReply> stop();

 private:
  ChannelReply chooseFile(const QVariantMap& arguments);

  LocalRecorder recorder_;
  RecordingTaps taps_;
  std::string preparedPath_;
  std::thread finisher_;
  // Looks for the encoder of an FFmpeg.
  std::thread finder_;
  std::string ffmpegPath_;
  std::string encoder_;
};

}  // namespace native
