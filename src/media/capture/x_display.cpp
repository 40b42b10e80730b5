#include "media/capture/x_display.h"

#include <xcb/randr.h>

#include <cstring>

namespace media {

XDisplay::XDisplay() {
  // Under Wayland the X server shows other programs' windows black.
  if (qEnvironmentVariableIsSet("WAYLAND_DISPLAY")) return;
  connection_.reset(xcb_connect(nullptr, nullptr));
  if (xcb_connection_has_error(connection_.get())) return;
  screen_ = xcb_setup_roots_iterator(xcb_get_setup(connection_.get())).data;
}

bool XDisplay::isComposited() const {
  const Reply<xcb_get_selection_owner_reply_t> owner(xcb_get_selection_owner_reply(
      *this, xcb_get_selection_owner(*this, atom("_NET_WM_CM_S0")), nullptr));
  return owner && owner->owner != XCB_WINDOW_NONE;
}

std::vector<XDisplay::Monitor> XDisplay::monitors() const {
  std::vector<Monitor> result;
  const Reply<xcb_randr_get_monitors_reply_t> reply(
      xcb_randr_get_monitors_reply(*this, xcb_randr_get_monitors(*this, root(), 1), nullptr));
  if (reply)
    for (auto it = xcb_randr_get_monitors_monitors_iterator(reply.get()); it.rem;
         xcb_randr_monitor_info_next(&it))
      result.push_back({atomName(it.data->name),
                        QRect(it.data->x, it.data->y, it.data->width, it.data->height)});
  if (result.empty()) result.push_back({QStringLiteral("0"), QRect(QPoint(), sizeOf(root()))});
  return result;
}

QByteArray XDisplay::property(xcb_window_t window, const char* name) const {
  const Reply<xcb_get_property_reply_t> reply(xcb_get_property_reply(
      *this, xcb_get_property(*this, 0, window, atom(name), XCB_ATOM_ANY, 0, 1 << 16), nullptr));
  if (!reply) return {};
  return {static_cast<const char*>(xcb_get_property_value(reply.get())),
          xcb_get_property_value_length(reply.get())};
}

QSize XDisplay::sizeOf(xcb_window_t window) const {
  const Reply<xcb_get_geometry_reply_t> reply(
      xcb_get_geometry_reply(*this, xcb_get_geometry(*this, window), nullptr));
  return reply ? QSize(reply->width, reply->height) : QSize();
}

QPoint XDisplay::placeOf(xcb_window_t window) const {
  const Reply<xcb_translate_coordinates_reply_t> reply(xcb_translate_coordinates_reply(
      *this, xcb_translate_coordinates(*this, window, root(), 0, 0), nullptr));
  return reply ? QPoint(reply->dst_x, reply->dst_y) : QPoint();
}

std::vector<xcb_window_t> XDisplay::topWindows() const {
  const auto all = tree(root());
  if (!all) return {};
  const auto* const first = xcb_query_tree_children(all.get());
  return {first, first + xcb_query_tree_children_length(all.get())};
}

xcb_window_t XDisplay::topWindowWith(xcb_window_t window) const {
  for (auto around = tree(window); around && around->parent; around = tree(window)) {
    if (around->parent == root()) return window;
    window = around->parent;
  }
  return XCB_WINDOW_NONE;
}

xcb_window_t XDisplay::topWindowUnderPointer() const {
  const Reply<xcb_query_pointer_reply_t> reply(
      xcb_query_pointer_reply(*this, xcb_query_pointer(*this, root()), nullptr));
  return reply ? reply->child : xcb_window_t(XCB_WINDOW_NONE);
}

// Each program's windows have numbers out of a range of its own.
bool XDisplay::areOfOneProgram(xcb_window_t one, xcb_window_t other) const {
  return ((one ^ other) & ~xcb_get_setup(*this)->resource_id_mask) == 0;
}

xcb_window_t XDisplay::ownerOf(xcb_window_t window) const {
  const QByteArray owner = property(window, "WM_TRANSIENT_FOR");
  xcb_window_t id = XCB_WINDOW_NONE;
  if (owner.size() >= qsizetype(sizeof id)) std::memcpy(&id, owner.constData(), sizeof id);
  return id == root() ? xcb_window_t(XCB_WINDOW_NONE) : id;
}

xcb_atom_t XDisplay::atom(const char* name) const {
  const Reply<xcb_intern_atom_reply_t> reply(xcb_intern_atom_reply(
      *this, xcb_intern_atom(*this, 1, static_cast<uint16_t>(std::strlen(name)), name), nullptr));
  return reply ? reply->atom : static_cast<xcb_atom_t>(XCB_ATOM_NONE);
}

QString XDisplay::atomName(xcb_atom_t atom) const {
  const Reply<xcb_get_atom_name_reply_t> reply(
      xcb_get_atom_name_reply(*this, xcb_get_atom_name(*this, atom), nullptr));
  if (!reply) return {};
  return QString::fromLatin1(xcb_get_atom_name_name(reply.get()),
                             xcb_get_atom_name_name_length(reply.get()));
}

Reply<xcb_query_tree_reply_t> XDisplay::tree(xcb_window_t window) const {
  return Reply<xcb_query_tree_reply_t>(
      xcb_query_tree_reply(*this, xcb_query_tree(*this, window), nullptr));
}

}  // namespace media
