#include "media/capture/x_display.h"

#include <xcb/randr.h>

#include <algorithm>
#include <cstring>
#include <span>

#include <QtEndian>

namespace media {
namespace {

struct Pixels {
  int depth, bits;
  QImage::Format format;  // for red before green before blue
};
constexpr Pixels knownPixels[] = {
    {15, 16, QImage::Format_RGB555}, {16, 16, QImage::Format_RGB16},
    {24, 24, QImage::Format_BGR888}, {24, 32, QImage::Format_RGB32},
    {30, 32, QImage::Format_RGB30},  {32, 32, QImage::Format_ARGB32_Premultiplied}};

}  // namespace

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

bool XDisplay::has(xcb_extension_t& extension) const {
  const auto* const known = xcb_get_extension_data(*this, &extension);
  return known && known->present;
}

std::vector<XDisplay::Monitor> XDisplay::monitors() const {
  std::vector<Monitor> result;
  Reply<xcb_randr_get_monitors_reply_t> reply;
  if (has(xcb_randr_id))
    reply.reset(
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

std::vector<uint32_t> XDisplay::numbersIn(xcb_window_t window, const char* name) const {
  const QByteArray value = property(window, name);
  std::vector<uint32_t> numbers;
  for (qsizetype at = 0; at + 4 <= value.size(); at += 4)
    numbers.push_back(qFromUnaligned<uint32_t>(value.constData() + at));
  return numbers;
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

QImage XDisplay::pictureOf(xcb_drawable_t drawable, QRect area) const {
  const Reply<xcb_get_image_reply_t> reply(
      xcb_get_image_reply(*this,
                          xcb_get_image(*this, XCB_IMAGE_FORMAT_Z_PIXMAP, drawable, area.x(),
                                        area.y(), area.width(), area.height(), ~0u),
                          nullptr));
  if (!reply) return {};
  return read(xcb_get_image_data(reply.get()), area.size(), reply->depth).copy();
}

QImage XDisplay::read(uchar* pixels, QSize size, int depth) const {
  const auto* const setup = xcb_get_setup(*this);
  const std::span layouts(xcb_setup_pixmap_formats(setup), setup->pixmap_formats_len);
  const auto layout = std::ranges::find(layouts, depth, &xcb_format_t::depth);
  const auto known = std::ranges::find_if(knownPixels, [&](const Pixels& one) {
    return layout != layouts.end() && one.depth == depth && one.bits == layout->bits_per_pixel;
  });
  if (known == std::end(knownPixels) || setup->image_byte_order != XCB_IMAGE_ORDER_LSB_FIRST)
    return {};
  const int pad = layout->scanline_pad;
  const int stride = (size.width() * known->bits + pad - 1) / pad * pad / 8;
  QImage picture(pixels, size.width(), size.height(), stride, known->format);
  if (isBlueFirst(depth)) picture = picture.rgbSwapped();
  return picture.hasAlphaChannel() ? picture : picture.convertToFormat(QImage::Format_RGB32);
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
  const xcb_window_t owner = windowIn(window, "WM_TRANSIENT_FOR");
  return owner == root() ? xcb_window_t(XCB_WINDOW_NONE) : owner;
}

xcb_window_t XDisplay::activeWindow() const { return windowIn(root(), "_NET_ACTIVE_WINDOW"); }

xcb_window_t XDisplay::windowIn(xcb_window_t window, const char* name) const {
  const auto windows = numbersIn(window, name);
  return windows.empty() ? xcb_window_t(XCB_WINDOW_NONE) : windows.front();
}

bool XDisplay::isPartOfDesktop(xcb_window_t window) const {
  const xcb_atom_t parts[] = {atom("_NET_WM_WINDOW_TYPE_DOCK"),
                              atom("_NET_WM_WINDOW_TYPE_DESKTOP")};
  // A type of its own may come first.
  return std::ranges::any_of(numbersIn(window, "_NET_WM_WINDOW_TYPE"), [&](const xcb_atom_t type) {
    return type && std::ranges::find(parts, type) != std::end(parts);
  });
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

// Of what the server says about the root window's depth, some may be for OpenGL alone, and wrong.
bool XDisplay::isBlueFirst(int depth) const {
  auto depths = xcb_screen_allowed_depths_iterator(screen_);
  for (; depths.rem; xcb_depth_next(&depths))
    for (const auto& visual :
         std::span(xcb_depth_visuals(depths.data), xcb_depth_visuals_length(depths.data)))
      if (depth == screen_->root_depth ? visual.visual_id == screen_->root_visual
                                       : depth == depths.data->depth)
        return visual.blue_mask > visual.red_mask;
  return false;
}

Reply<xcb_query_tree_reply_t> XDisplay::tree(xcb_window_t window) const {
  return Reply<xcb_query_tree_reply_t>(
      xcb_query_tree_reply(*this, xcb_query_tree(*this, window), nullptr));
}

}  // namespace media
