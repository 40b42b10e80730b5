#include "data/models/web_socket_event.h"

#include "data/record.h"

namespace data {
namespace {

constexpr Field<WebSocketEvent> eventFields[] = {
    required<&WebSocketEvent::type>,
    required<&WebSocketEvent::eventId>,
    required<&WebSocketEvent::timestamp>,
    field<&WebSocketEvent::data>,
};

}  // namespace

WebSocketEvent WebSocketEvent::fromJson(const kit::Json& json) {
  return readRecord(json, eventFields);
}
kit::Json WebSocketEvent::toJson() const { return writeRecord(*this, eventFields); }
QString WebSocketEvent::toText() const { return recordText(*this, eventFields); }

bool operator==(const WebSocketEvent& a, const WebSocketEvent& b) {
  if (a.type != b.type || a.eventId != b.eventId || a.timestamp != b.timestamp) return false;
  if (!a.data || !b.data) return a.data.has_value() == b.data.has_value();
  return nlohmann::json(*a.data) == nlohmann::json(*b.data);
}

}  // namespace data
