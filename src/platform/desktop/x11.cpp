#include "platform/desktop/x11.h"

#include <cstdlib>
#include <cstring>
#include <memory>

#include <xcb/xcb.h>
#include <QGuiApplication>

namespace platform {
namespace {

xcb_connection_t* connection() {
  const auto* x11 = qGuiApp->nativeInterface<QNativeInterface::QX11Application>();
  return x11 ? x11->connection() : nullptr;
}

xcb_atom_t atom(xcb_connection_t* connection, const char* name) {
  const auto question = xcb_intern_atom(connection, 0, uint16_t(std::strlen(name)), name);
  const std::unique_ptr<xcb_intern_atom_reply_t, decltype(&std::free)> reply(
      xcb_intern_atom_reply(connection, question, nullptr), &std::free);
  return reply ? reply->atom : xcb_atom_t(XCB_ATOM_NONE);
}

}  // namespace

void activateOnX11(QWindow& window) {
  auto* const server = connection();
  if (!server) return;
  constexpr uint32_t wishOfUser = 2;
  xcb_client_message_event_t message{};
  message.response_type = XCB_CLIENT_MESSAGE;
  message.format = 32;
  message.window = xcb_window_t(window.winId());
  message.type = atom(server, "_NET_ACTIVE_WINDOW");
  message.data.data32[0] = wishOfUser;
  const auto root = xcb_setup_roots_iterator(xcb_get_setup(server)).data->root;
  xcb_send_event(server, 0, root,
                 XCB_EVENT_MASK_SUBSTRUCTURE_REDIRECT | XCB_EVENT_MASK_SUBSTRUCTURE_NOTIFY,
                 reinterpret_cast<const char*>(&message));
  xcb_flush(server);
}

void setX11Text(QWindow& window, const char* property, const char* text) {
  auto* const server = connection();
  if (!server) return;
  xcb_change_property(server, XCB_PROP_MODE_REPLACE, xcb_window_t(window.winId()),
                      atom(server, property), atom(server, "UTF8_STRING"), 8,
                      uint32_t(std::strlen(text)), text);
  xcb_flush(server);
}

}  // namespace platform
