// The media library: a shared object that is spoken to in protobuf messages.
// Handles, answers and events of it stay within this folder.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <mutex>
#include <unordered_map>
#include <utility>
#include <vector>

#include <QObject>
#include <QString>

#include "kit/tasks.h"
#include "media/ffi/proto/ffi.pb.h"
#include "media/media_types.h"

namespace media::ffi {

namespace pb = livekit::proto;

// Owns one object inside the library.
class Handle {
 public:
  Handle() = default;
  explicit Handle(uint64_t id) : id_(id) {}
  explicit Handle(const pb::FfiOwnedHandle& owned) : id_(owned.id()) {}
  Handle(Handle&& other) noexcept : id_(std::exchange(other.id_, 0)) {}
  Handle& operator=(Handle&& other) noexcept {
    std::swap(id_, other.id_);
    return *this;
  }
  ~Handle();

  uint64_t id() const { return id_; }
  explicit operator bool() const { return id_ != 0; }

 private:
  uint64_t id_ = 0;
};

using Event = std::shared_ptr<const pb::FfiEvent>;

template <typename Answer>
void check(const Answer& answer) {
  if (answer.has_error()) throw MediaError(answer.error());
}

class Library : public QObject {
 public:
  // Loaded on first use, for the life of the process: it cannot be unloaded.
  static Library& instance();
  // Empty when the library is there.
  const QString& loadError() const { return loadError_; }

  pb::FfiResponse request(const pb::FfiRequest& request);
  // For requests that are answered by an event later.
  kit::Task<Event> call(pb::FfiRequest request);
  void drop(uint64_t handle) { dropHandle_(handle); }
  // Drops all that comes with an event which nobody takes.
  void dropAllIn(const google::protobuf::Message& event);

  // On the application's thread, in order. A null function ends it.
  void onRoom(uint64_t room, std::function<void(const pb::RoomEvent&)> handler);
  // On a thread of the library. Ending it waits for a call that is running.
  void onStream(uint64_t stream, std::function<void(const pb::FfiEvent&)> handler);

 private:
  struct Stream {
    std::recursive_mutex mutex;
    std::function<void(const pb::FfiEvent&)> handler;
  };

  Library();
  void load();
  static void receive(const uint8_t* data, size_t size);
  void toStream(uint64_t stream, const pb::FfiEvent& event);
  void enqueue(Event event);
  void deliver();

  QString loadError_;
  uint64_t (*request_)(const uint8_t*, size_t, const uint8_t**, size_t*) = nullptr;
  bool (*dropHandle_)(uint64_t) = nullptr;

  std::mutex queueMutex_;
  std::vector<Event> queue_;

  std::mutex streamsMutex_;
  std::unordered_map<uint64_t, std::shared_ptr<Stream>> streams_;

  uint64_t lastCall_ = uint64_t{1} << 40;  // far from the numbers that the library gives itself
  std::unordered_map<uint64_t, kit::Completer<Event>> calls_;
  std::unordered_map<uint64_t, std::function<void(const pb::RoomEvent&)>> rooms_;
};

}  // namespace media::ffi
