// A connection to the X server that asks it about screens and windows. Each capture has its own, so
// that it never waits for the application.
#pragma once

#include <xcb/xcb.h>

#include <cstdlib>
#include <memory>
#include <optional>
#include <vector>

#include <QByteArray>
#include <QImage>
#include <QRect>
#include <QString>

namespace media {

// What the server has answered.
template <typename T>
struct FreeReply {
  void operator()(T* memory) const { std::free(memory); }
};
template <typename T>
using Reply = std::unique_ptr<T, FreeReply<T>>;

class XDisplay {
 public:
  XDisplay();

  explicit operator bool() const { return screen_ != nullptr; }
  operator xcb_connection_t*() const { return connection_.get(); }
  xcb_window_t root() const { return screen_->root; }
  bool isComposited() const;
  // To ask a server for an extension that it does not have ends the connection.
  bool has(xcb_extension_t& extension) const;

  struct Monitor {
    QString name;
    QRect area;
  };
  std::vector<Monitor> monitors() const;

  QByteArray property(xcb_window_t window, const char* name) const;
  // The windows or atoms that it names.
  std::vector<uint32_t> numbersIn(xcb_window_t window, const char* name) const;
  // Empty when there is no such window.
  QSize sizeOf(xcb_window_t window) const;
  // On the root window, which all screens are parts of.
  QPoint placeOf(xcb_window_t window) const;
  // What a window or pixmap shows, sent by the server; null when it has no such area.
  QImage pictureOf(xcb_drawable_t drawable, QRect area) const;
  // A picture out of pixels as this server writes them: in place where they are the usual ones, and
  // null where nobody here can read them.
  QImage read(uchar* pixels, QSize size, int depth) const;
  // What stands on the root window itself, the one on top last.
  std::vector<xcb_window_t> topWindows() const;
  xcb_window_t topWindowWith(xcb_window_t window) const;
  xcb_window_t topWindowUnderPointer() const;
  bool areOfOneProgram(xcb_window_t one, xcb_window_t other) const;
  // The window that a dialog or a menu belongs to; none when nobody says so.
  xcb_window_t ownerOf(xcb_window_t window) const;
  // Its wallpaper or one of its bars, which window managers list among the windows.
  bool isPartOfDesktop(xcb_window_t window) const;
  // The one that the user works in.
  xcb_window_t activeWindow() const;

 private:
  struct Disconnect {
    void operator()(xcb_connection_t* connection) const { xcb_disconnect(connection); }
  };

  xcb_window_t windowIn(xcb_window_t window, const char* name) const;
  xcb_atom_t atom(const char* name) const;
  QString atomName(xcb_atom_t atom) const;
  bool isBlueFirst(int depth) const;
  Reply<xcb_query_tree_reply_t> tree(xcb_window_t window) const;

  std::unique_ptr<xcb_connection_t, Disconnect> connection_;
  const xcb_screen_t* screen_ = nullptr;
};

}  // namespace media
