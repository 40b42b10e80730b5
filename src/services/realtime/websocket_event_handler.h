// Reads what the realtime channel reports about a meeting. Nothing here throws: what cannot be
// read is logged and gives none.
#pragma once

#include "data/models/web_socket_event.h"
#include "kit/clock.h"
#include "services/realtime/stomp_frame.h"

namespace services {

class WebSocketEventHandler {
 public:
  explicit WebSocketEventHandler(std::shared_ptr<kit::Clock> clock) : clock_(std::move(clock)) {}

  std::optional<data::WebSocketEvent> parseFrame(const StompFrame& frame) const;
  std::optional<data::WebSocketEvent> parseJson(const kit::Json& message) const;

 private:
  data::WebSocketEvent readShortForm(const kit::Json& message) const;

  std::shared_ptr<kit::Clock> clock_;
};

}  // namespace services
