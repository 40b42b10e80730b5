// The pictures of one screen or window as PipeWire brings them.
#pragma once

#include <mutex>

#include <QDBusUnixFileDescriptor>

#include "kit/tasks.h"
#include "media/capture/pipewire.h"
#include "media/frames.h"

namespace media {

class PipeWirePictures {
 public:
  // Fails with MediaError.
  PipeWirePictures(const QDBusUnixFileDescriptor& connection, uint node);
  ~PipeWirePictures();
  PipeWirePictures(const PipeWirePictures&) = delete;
  PipeWirePictures& operator=(const PipeWirePictures&) = delete;

  // Ends with the first picture, or fails with MediaError.
  kit::Task<> arrive();

  // These may be called on any thread. The newest picture is null once the source is gone.
  VideoFrame newest() const;
  void end();

 private:
  // What the library calls, on its own thread.
  struct Calls;

  void connectStream(int descriptor);
  void close();
  void takeFormat(const spa_pod* format);
  void takeBuffers();
  VideoFrame read(const spa_buffer& buffer) const;
  void tellArrival();

  const PipeWire& library_;
  const uint node_;
  pw_thread_loop* loop_ = nullptr;
  pw_context* context_ = nullptr;
  pw_core* core_ = nullptr;
  pw_registry* registry_ = nullptr;
  pw_stream* stream_ = nullptr;
  spa_hook coreHook_{}, registryHook_{}, streamHook_{};
  spa_video_info_raw format_{};

  kit::Completer<> arrived_;
  mutable std::mutex mutex_;
  VideoFrame newest_;
  bool ended_ = false;
};

}  // namespace media
