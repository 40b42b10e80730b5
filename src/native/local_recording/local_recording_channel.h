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

  // Everything but "stop" is answered at once; "stop" when the file is complete, from another
  // thread. Call from one thread only.
  QFuture<ChannelReply> handle(const QString& method, const QVariant& arguments);

  bool isSupported() const;
  ChannelReply prepare(const QVariantMap& arguments);
  ChannelReply start(const QVariantMap& arguments);
  ChannelReply setBitmap(const QVariantMap& arguments);
  ChannelReply updateScene(const QVariantMap& arguments);
  ChannelReply pause();
  ChannelReply resume();
  ChannelReply abort();
  QFuture<ChannelReply> stop();

 private:
  LocalRecorder recorder_;
  RecordingTaps taps_;
  std::string preparedPath_;
  std::thread finisher_;
};

}  // namespace native
