#include "services/realtime/websocket_event_handler.h"

#include "core/utils/server_time.h"
#include "kit/log.h"
#include "kit/redact.h"

using namespace Qt::StringLiterals;
using data::WebSocketEvent;
using data::WsEventType;

namespace services {
namespace {

QString readable(const kit::Json& message) { return kit::toJsonText(kit::redactSecrets(message)); }

// They come on the meeting's topic too, with every stroke, and have readers of their own.
constexpr std::array readElsewhere = {"WHITEBOARD"_L1, "SHARED_MEDIA"_L1};

// Letter case and underscores do not count.
WsEventType parseEventType(const QString& text) {
  const auto plain = [](QString name) { return name.remove(u'_').toUpper(); };
  const auto names = data::wireNames(WsEventType{});
  for (std::size_t i = 0; i < names.size(); ++i)
    if (plain(QString::fromLatin1(names[i])) == plain(text)) return static_cast<WsEventType>(i);
  if (std::ranges::find(readElsewhere, text) == readElsewhere.end())
    kit::logWarning(u"Unknown event type: "_s + text);
  return WsEventType::unknown;
}

// A member that may be missing but must be a text when it is there.
std::optional<QString> textOrNone(const kit::Json& message, const char* key) {
  const auto* value = kit::member(message, key);
  return value && !value->is_null() ? std::optional(value->get<QString>()) : std::nullopt;
}

}  // namespace

std::optional<WebSocketEvent> WebSocketEventHandler::parseFrame(const StompFrame& frame) const {
  if (frame.body.isEmpty()) {
    kit::logWarning(u"Received empty frame body"_s);
    return std::nullopt;
  }
  const auto message = kit::parseJson(frame.body);
  if (message && message->is_object()) return parseJson(*message);
  kit::logError(u"Failed to parse STOMP frame: not a JSON object"_s);
  return std::nullopt;
}

std::optional<WebSocketEvent> WebSocketEventHandler::parseJson(const kit::Json& message) const {
  try {
    if (!message.contains("type")) {
      kit::logWarning(u"Unknown JSON structure: "_s + readable(message));
      return std::nullopt;
    }
    return message.contains("eventId") ? WebSocketEvent::fromJson(message) : readShortForm(message);
  } catch (...) {
    kit::logError(u"Failed to parse JSON: "_s + kit::currentErrorText());
    return std::nullopt;
  }
}

WebSocketEvent WebSocketEventHandler::readShortForm(const kit::Json& message) const {
  const auto special = textOrNone(message, "eventType");
  const auto type = special ? *special : message.at("type").get<QString>();
  const auto* time = kit::member(message, "timestamp");
  const auto sent = time ? core::parseServerTime(*time) : std::nullopt;
  const auto* data = kit::member(message, "data");
  if (data && data->is_null()) data = nullptr;
  if (data && !data->is_object()) throw std::runtime_error("\"data\" is not an object");
  return {parseEventType(type),
          textOrNone(message, "id").value_or(QString::number(clock_->now().millis())),
          sent.value_or(clock_->now()), data ? *data : message};
}

}  // namespace services
