#include <dlfcn.h>

#include <cstdlib>
#include <string>

#include "media/ffi/proto/ffi.pb.h"
#include "receivers.h"

namespace media_bench {

namespace {

namespace pb = livekit::proto;

uint64_t (*sendRequest)(const uint8_t*, size_t, const uint8_t**, size_t*);
bool (*dropHandle)(uint64_t);
Eyes theEyes;

void request(const pb::FfiRequest& request) {
  const std::string bytes = request.SerializeAsString();
  const uint8_t* answer;
  size_t size;
  dropHandle(
      sendRequest(reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size(), &answer, &size));
}

void start(const pb::ConnectCallback::Result& room) {
  pb::FfiRequest ready;
  ready.mutable_ready_for_room_event()->set_room_handle(room.room().handle().id());
  request(ready);
  for (const auto& participant : room.participants())
    for (const auto& publication : participant.publications()) {
      if (publication.info().kind() != pb::KIND_VIDEO) continue;
      pb::FfiRequest subscribe;
      subscribe.mutable_set_subscribed()->set_publication_handle(publication.handle().id());
      subscribe.mutable_set_subscribed()->set_subscribe(true);
      request(subscribe);
    }
}

void receive(const uint8_t* data, size_t size) {
  pb::FfiEvent event;
  if (!event.ParseFromArray(data, static_cast<int>(size))) return;
  if (event.video_stream_event().has_frame_received()) {
    theEyes.picture();
    dropHandle(event.video_stream_event().frame_received().buffer().handle().id());
  } else if (event.has_connect()) {
    if (!event.connect().has_result()) std::abort();
    start(event.connect().result());
  } else if (event.room_event().has_track_subscribed()) {
    pb::FfiRequest stream;
    stream.mutable_new_video_stream()->set_track_handle(
        event.room_event().track_subscribed().track().handle().id());
    stream.mutable_new_video_stream()->set_type(pb::VIDEO_STREAM_NATIVE);
    request(stream);
  }
}

template <typename Function>
void resolve(void* library, const char* name, Function& function) {
  function = reinterpret_cast<Function>(dlsym(library, name));
  if (!function) std::abort();
}

}  // namespace

void receiveBare(const Place& place, Eyes eyes) {
  theEyes = std::move(eyes);
  theEyes.joining();
  dlopen(MEDIA_LIBRARIES "/libnapi_names.so", RTLD_NOW | RTLD_GLOBAL);
  void* const library = dlopen(MEDIA_LIBRARIES "/media_client.node", RTLD_NOW | RTLD_LOCAL);
  void (*initialize)(void (*)(const uint8_t*, size_t), bool, const char*, const char*);
  resolve(library, "livekit_ffi_initialize", initialize);
  resolve(library, "livekit_ffi_request", sendRequest);
  resolve(library, "livekit_ffi_drop_handle", dropHandle);
  initialize(receive, false, "cpp", "1.0.0");
  pb::FfiRequest connect;
  connect.mutable_connect()->set_url(place.server.toStdString());
  connect.mutable_connect()->set_token(place.token.toStdString());
  connect.mutable_connect()->mutable_options()->set_auto_subscribe(false);
  connect.mutable_connect()->mutable_options()->set_single_peer_connection(false);
  request(connect);
}

}  // namespace media_bench
