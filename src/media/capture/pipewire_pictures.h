// The pictures of one screen, window or camera as PipeWire brings them.
#pragma once

#include <mutex>

#include <QDBusUnixFileDescriptor>

#include "kit/tasks.h"
#include "media/capture/pipewire_connection.h"
#include "media/frames.h"

namespace media {

struct PictureWish {
  const char* role = "Screen";  // as PipeWire calls what is watched
  QSize size{1920, 1080};
  uint frameRate = 15;
  uint highestRate = 30;
};

class PipeWirePictures {
 public:
  // Without a descriptor the node is one of the user's session. Fails with MediaError.
  PipeWirePictures(const QDBusUnixFileDescriptor& connection, uint node,
                   const PictureWish& wish = {});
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

  void connectStream(const PictureWish& wish);
  void takeFormat(const spa_pod* format);
  void takeBuffers();
  VideoFrame read(const spa_buffer& buffer) const;
  void tellArrival();

  PipeWireConnection connection_;
  const PipeWire& library_ = *PipeWire::find();
  const uint node_;
  pw_stream* stream_ = nullptr;
  spa_hook coreHook_{}, registryHook_{}, streamHook_{};
  spa_video_info_raw format_{};

  kit::Completer<> arrived_;
  mutable std::mutex mutex_;
  VideoFrame newest_;
  bool ended_ = false;
};

}  // namespace media
