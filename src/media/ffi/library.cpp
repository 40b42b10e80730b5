#include "media/ffi/library.h"

#include <dlfcn.h>

#include <clocale>

#include <QCoreApplication>
#include <QDir>
#include <QFile>
#include <QThread>

#include "media/media_types.h"

namespace media::ffi {

namespace {

// The folder with the two shared objects: named by the environment, beside an installed program,
// or where the build put them.
QString libraryFolder() {
  const QString installed =
      QCoreApplication::applicationDirPath() + QStringLiteral("/../lib/palvora");
  for (const QString& folder : {qEnvironmentVariable("PALVORA_MEDIA_LIBRARY"), installed,
                                QStringLiteral(PALVORA_MEDIA_LIBRARY_FOLDER)})
    if (!folder.isEmpty() && QFile::exists(folder + QStringLiteral("/media_client.node")))
      return folder;
  return {};
}

const google::protobuf::FieldDescriptor* chosenField(const google::protobuf::Message& message) {
  return message.GetReflection()->GetOneofFieldDescriptor(message,
                                                          message.GetDescriptor()->oneof_decl(0));
}

void setCallNumber(pb::FfiRequest& request, uint64_t number) {
  auto* body = request.GetReflection()->MutableMessage(&request, chosenField(request));
  body->GetReflection()->SetUInt64(body, body->GetDescriptor()->FindFieldByName("request_async_id"),
                                   number);
}

// 0 for events that answer no call.
uint64_t callNumber(const pb::FfiEvent& event) {
  const auto* field = chosenField(event);
  if (!field) return 0;
  const auto& body = event.GetReflection()->GetMessage(event, field);
  const auto* number = body.GetDescriptor()->FindFieldByName("async_id");
  return number ? body.GetReflection()->GetUInt64(body, number) : 0;
}

// Its way to a port of this program must not lead through a proxy. It asks the name in capitals
// first, and others that in small letters.
void keepFromProxies() {
  const QByteArray proxy = qgetenv("HTTP_PROXY");
  if (!proxy.isEmpty() && !qEnvironmentVariableIsSet("http_proxy")) qputenv("http_proxy", proxy);
  if (qEnvironmentVariableIsSet("http_proxy")) qputenv("HTTP_PROXY", "");
}

}  // namespace

Handle::~Handle() {
  if (id_) Library::instance().drop(id_);
}

Library& Library::instance() {
  // Never destroyed: the library's threads may still call while the process ends.
  static Library* const library = new Library;
  return *library;
}

Library::Library() {
  if (auto* application = QCoreApplication::instance()) moveToThread(application->thread());
  load();
}

void Library::load() {
  const QString folder = libraryFolder();
  if (folder.isEmpty()) {
    loadError_ = QStringLiteral("the media library is not installed");
    return;
  }
  const auto open = [&](const char* name, int scope) {
    return dlopen(QFile::encodeName(folder + QLatin1Char('/') + QLatin1String(name)).constData(),
                  RTLD_NOW | scope);
  };
  void* const library =
      open("libnapi_names.so", RTLD_GLOBAL) ? open("media_client.node", RTLD_LOCAL) : nullptr;
  if (!library) {
    loadError_ = QString::fromLocal8Bit(dlerror());
    return;
  }
  keepFromProxies();
  // It writes its statistics as JSON with the C library's decimal point, which the toolkit has
  // taken over from the desktop. With a comma it cannot read them again, and ends the program.
  std::setlocale(LC_NUMERIC, "C");
  using Initialize = void (*)(void (*)(const uint8_t*, size_t), bool, const char*, const char*);
  const auto initialize = reinterpret_cast<Initialize>(dlsym(library, "livekit_ffi_initialize"));
  request_ = reinterpret_cast<decltype(request_)>(dlsym(library, "livekit_ffi_request"));
  dropHandle_ = reinterpret_cast<decltype(dropHandle_)>(dlsym(library, "livekit_ffi_drop_handle"));
  if (!initialize || !request_ || !dropHandle_) {
    loadError_ = QStringLiteral("the media library does not fit this program");
    return;
  }
  // Its log would hold access tokens: never captured.
  initialize(&Library::receive, false, "cpp", "1.0.0");
}

pb::FfiResponse Library::request(const pb::FfiRequest& request) {
  if (!loadError_.isEmpty()) throw MediaError(loadError_);
  const std::string bytes = request.SerializeAsString();
  const uint8_t* answer = nullptr;
  size_t size = 0;
  const Handle owner(
      request_(reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size(), &answer, &size));
  pb::FfiResponse response;
  if (!owner || !response.ParseFromArray(answer, static_cast<int>(size)))
    throw MediaError("media request failed: " + chosenField(request)->name());
  return response;
}

kit::Task<Event> Library::call(pb::FfiRequest message) {
  const uint64_t number = ++lastCall_;
  setCallNumber(message, number);
  // The answer can come before the request returns, but is delivered on this thread only later.
  const auto answer = calls_[number];
  try {
    request(message);
  } catch (...) {
    calls_.erase(number);
    throw;
  }
  co_return co_await answer;
}

void Library::dropAllIn(const google::protobuf::Message& event) {
  if (event.GetDescriptor() == pb::FfiOwnedHandle::descriptor())
    return drop(static_cast<const pb::FfiOwnedHandle&>(event).id());
  const auto* const reflection = event.GetReflection();
  std::vector<const google::protobuf::FieldDescriptor*> fields;
  reflection->ListFields(event, &fields);
  for (const auto* const field : fields) {
    if (field->cpp_type() != field->CPPTYPE_MESSAGE) continue;
    if (!field->is_repeated()) dropAllIn(reflection->GetMessage(event, field));
    for (int i = 0; field->is_repeated() && i < reflection->FieldSize(event, field); ++i)
      dropAllIn(reflection->GetRepeatedMessage(event, field, i));
  }
}

void Library::onRoom(uint64_t room, std::function<void(const pb::RoomEvent&)> handler) {
  if (handler)
    rooms_[room] = std::move(handler);
  else
    rooms_.erase(room);
}

void Library::onStream(uint64_t id, std::function<void(const pb::FfiEvent&)> handler) {
  std::shared_ptr<Stream> stream;
  {
    const std::lock_guard lock(streamsMutex_);
    auto& slot = streams_[id];
    if (!slot) slot = std::make_shared<Stream>();
    stream = slot;
    if (!handler) streams_.erase(id);
  }
  const std::lock_guard lock(stream->mutex);
  stream->handler = std::move(handler);
}

void Library::receive(const uint8_t* data, size_t size) {
  auto event = std::make_shared<pb::FfiEvent>();
  if (!event->ParseFromArray(data, static_cast<int>(size))) return;
  Library& library = instance();
  if (event->has_video_stream_event())
    library.toStream(event->video_stream_event().stream_handle(), *event);
  else if (event->has_audio_stream_event())
    library.toStream(event->audio_stream_event().stream_handle(), *event);
  else if (!event->has_capture_audio_frame())
    library.enqueue(std::move(event));
}

void Library::toStream(uint64_t id, const pb::FfiEvent& event) {
  std::shared_ptr<Stream> stream;
  {
    const std::lock_guard lock(streamsMutex_);
    if (const auto found = streams_.find(id); found != streams_.end()) stream = found->second;
  }
  if (stream) {
    const std::lock_guard lock(stream->mutex);
    if (stream->handler) return stream->handler(event);
  }
  // Nobody takes this frame: give it back.
  if (event.video_stream_event().has_frame_received())
    drop(event.video_stream_event().frame_received().buffer().handle().id());
  if (event.audio_stream_event().has_frame_received())
    drop(event.audio_stream_event().frame_received().frame().handle().id());
}

void Library::enqueue(Event event) {
  const std::lock_guard lock(queueMutex_);
  queue_.push_back(std::move(event));
  if (queue_.size() == 1)
    QMetaObject::invokeMethod(
        this, [this] { deliver(); }, Qt::QueuedConnection);
}

void Library::deliver() {
  std::vector<Event> events;
  {
    const std::lock_guard lock(queueMutex_);
    events.swap(queue_);
  }
  for (const Event& event : events) {
    if (event->has_room_event()) {
      const auto room = rooms_.find(event->room_event().room_handle());
      if (room == rooms_.end()) {
        dropAllIn(event->room_event());
        continue;
      }
      const auto handler = room->second;
      handler(event->room_event());
    } else if (const auto call = calls_.find(callNumber(*event)); call != calls_.end()) {
      const auto answer = call->second;
      calls_.erase(call);
      answer.complete(event);
    }
  }
}

}  // namespace media::ffi
