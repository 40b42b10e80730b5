#include "platform/desktop/x11.h"

#include <fcntl.h>
#include <sys/eventfd.h>
#include <unistd.h>
#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <memory>
#include <vector>

#include <xcb/screensaver.h>
#include <xcb/xcb.h>
#include <QGuiApplication>

#include "kit/clock.h"

// The last ones: they define common words.
#include <X11/ICE/ICElib.h>
#include <X11/XKBlib.h>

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

xcb_window_t rootOf(xcb_connection_t* server) {
  return xcb_setup_roots_iterator(xcb_get_setup(server)).data->root;
}

std::vector<uint32_t> numbersOf(xcb_connection_t* server, xcb_window_t window,
                                xcb_atom_t property) {
  const auto question = xcb_get_property(server, 0, window, property, XCB_ATOM_ANY, 0, 64);
  const std::unique_ptr<xcb_get_property_reply_t, decltype(&std::free)> reply(
      xcb_get_property_reply(server, question, nullptr), &std::free);
  if (!reply) return {};
  const auto* const first = static_cast<const uint32_t*>(xcb_get_property_value(reply.get()));
  return {first, first + size_t(xcb_get_property_value_length(reply.get())) / sizeof(uint32_t)};
}

// The first value of a window property; 0 without one.
uint32_t numberOf(xcb_connection_t* server, xcb_window_t window, xcb_atom_t property) {
  const auto all = numbersOf(server, window, property);
  return all.empty() ? 0 : all.front();
}

// To ask a server for what it does not have ends the connection.
bool hasScreenSaver(xcb_connection_t* server) {
  const auto* known = xcb_get_extension_data(server, &xcb_screensaver_id);
  return known && known->present;
}

// Under Wayland an X server hears only of what is done in some of the windows.
kit::Duration lastUseOf(xcb_connection_t* server) {
  if (qEnvironmentVariableIsSet("WAYLAND_DISPLAY") || !hasScreenSaver(server)) return {};
  const kit::Duration now = kit::SystemClock().monotonic();
  const auto question = xcb_screensaver_query_info(server, rootOf(server));
  const std::unique_ptr<xcb_screensaver_query_info_reply_t, decltype(&std::free)> reply(
      xcb_screensaver_query_info_reply(server, question, nullptr), &std::free);
  if (!reply) return {};
  return now - std::chrono::milliseconds(reply->ms_since_user_input);
}

bool isOfThisProgram(xcb_window_t window) {
  const auto all = qGuiApp->topLevelWindows();
  return std::ranges::any_of(
      all, [&](const QWindow* one) { return one->handle() && one->winId() == window; });
}

// A request about a window that goes to whoever manages it.
void askWindowManager(QWindow& window, const char* what, uint32_t first, uint32_t second = 0,
                      uint32_t third = 0) {
  auto* const server = connection();
  if (!server) return;
  xcb_client_message_event_t message{};
  message.response_type = XCB_CLIENT_MESSAGE;
  message.format = 32;
  message.window = xcb_window_t(window.winId());
  message.type = atom(server, what);
  message.data.data32[0] = first;
  message.data.data32[1] = second;
  message.data.data32[2] = third;
  xcb_send_event(server, 0, rootOf(server),
                 XCB_EVENT_MASK_SUBSTRUCTURE_REDIRECT | XCB_EVENT_MASK_SUBSTRUCTURE_NOTIFY,
                 reinterpret_cast<const char*>(&message));
  xcb_flush(server);
}

}  // namespace

X11Display localX11Display() {
  char* host = nullptr;
  int number = 0;
  if (!xcb_parse_display(nullptr, &host, &number, nullptr)) return {};
  const std::unique_ptr<char, decltype(&std::free)> place(host, &std::free);
  if (*host != '\0' && std::strcmp(host, "unix") != 0) return {};
  const std::unique_ptr<xcb_connection_t, decltype(&xcb_disconnect)> server(
      xcb_connect(nullptr, nullptr), &xcb_disconnect);
  if (xcb_connection_has_error(server.get())) return {};
  return {u':' + QString::number(number), lastUseOf(server.get())};
}

void askX11ForHeldKeys() {
  const auto* x11 = qGuiApp->nativeInterface<QNativeInterface::QX11Application>();
  auto* const display = x11 ? x11->display() : nullptr;
  if (!display) return;
  XkbSetDetectableAutoRepeat(display, True, nullptr);
  XFlush(display);
}

void activateOnX11(QWindow& window) {
  constexpr uint32_t wishOfUser = 2;
  askWindowManager(window, "_NET_ACTIVE_WINDOW", wishOfUser);
}

void freeSizeOnX11(QWindow& window) {
  auto* const server = connection();
  if (!server) return;
  constexpr uint32_t remove = 0;
  askWindowManager(window, "_NET_WM_STATE", remove, atom(server, "_NET_WM_STATE_SHADED"));
  askWindowManager(window, "_NET_WM_STATE", remove, atom(server, "_NET_WM_STATE_MAXIMIZED_VERT"),
                   atom(server, "_NET_WM_STATE_MAXIMIZED_HORZ"));
}

void suspendScreenSaverOnX11(bool on) {
  auto* const server = connection();
  if (!server || !hasScreenSaver(server)) return;
  xcb_screensaver_suspend(server, on);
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

bool hasParentOnX11(QWindow& window) {
  auto* const server = connection();
  if (!server) return false;
  const auto question = xcb_query_tree(server, xcb_window_t(window.winId()));
  const std::unique_ptr<xcb_query_tree_reply_t, decltype(&std::free)> reply(
      xcb_query_tree_reply(server, question, nullptr), &std::free);
  return reply && reply->parent != reply->root;
}

OneStepOnX11::OneStepOnX11() {
  if (auto* const server = connection()) xcb_grab_server(server);
}

OneStepOnX11::~OneStepOnX11() {
  auto* const server = connection();
  if (!server) return;
  xcb_ungrab_server(server);
  xcb_flush(server);
}

void outliveSessionManagerOnX11() {
  IceSetIOErrorHandler([](IceConn line) {
    // The toolkit would read the dead line again and again. This one stays silent.
    const int silence = eventfd(0, EFD_CLOEXEC);
    dup3(silence, IceConnectionNumber(line), O_CLOEXEC);
    close(silence);
  });
}

bool willHaveFocusAgainOnX11(QWindow& window) {
  auto* const server = connection();
  if (!server) return false;
  const auto root = rootOf(server);
  const auto said = [server](xcb_window_t about, const char* what) {
    return numberOf(server, about, atom(server, what));
  };
  constexpr uint32_t all = ~0u;
  const auto workspace = said(xcb_window_t(window.winId()), "_NET_WM_DESKTOP");
  const bool isThere = workspace == all || workspace == said(root, "_NET_CURRENT_DESKTOP");
  const auto active = said(root, "_NET_ACTIVE_WINDOW");
  // Xfce goes on saying so when windows have been opened again one by one.
  const bool showsDesktop = said(root, "_NET_SHOWING_DESKTOP") && !isOfThisProgram(active);
  if (!isThere || showsDesktop) return false;
  // GNOME's menus have no window. KDE's have one that the overview of the workspaces leaves out.
  return active == 0 || isOfThisProgram(active) ||
         isOfThisProgram(numberOf(server, active, XCB_ATOM_WM_TRANSIENT_FOR)) ||
         std::ranges::count(numbersOf(server, active, atom(server, "_NET_WM_STATE")),
                            atom(server, "_NET_WM_STATE_SKIP_PAGER"));
}

}  // namespace platform
