#include "platform/desktop/x11.h"

#include <xcb/xcb.h>

#include <cstring>
#include <memory>

#include "testing/testing.h"

namespace {

// What a window manager says, the test says here.
class Desktop {
 public:
  uint32_t atom(const char* name) const {
    const auto question = xcb_intern_atom(server(), 0, uint16_t(std::strlen(name)), name);
    const std::unique_ptr<xcb_intern_atom_reply_t, decltype(&std::free)> reply(
        xcb_intern_atom_reply(server(), question, nullptr), &std::free);
    return reply->atom;
  }
  uint32_t newWindow() const {
    const auto window = xcb_generate_id(server());
    xcb_create_window(server(), XCB_COPY_FROM_PARENT, window, root(), 0, 0, 1, 1, 0,
                      XCB_WINDOW_CLASS_INPUT_OUTPUT, XCB_COPY_FROM_PARENT, 0, nullptr);
    return window;
  }
  void set(uint32_t window, const char* property, uint32_t value) const {
    xcb_change_property(server(), XCB_PROP_MODE_REPLACE, window, atom(property), XCB_ATOM_ATOM, 32,
                        1, &value);
    atom(property);  // By its answer the server has the value.
  }
  uint32_t root() const { return xcb_setup_roots_iterator(xcb_get_setup(server())).data->root; }

 private:
  xcb_connection_t* server() const { return server_.get(); }
  const std::unique_ptr<xcb_connection_t, decltype(&xcb_disconnect)> server_{
      xcb_connect(nullptr, nullptr), &xcb_disconnect};
};

TEST(X11, TheFocusComesBackUnlessAnotherProgramHasIt) {
  const Desktop desktop;
  QWindow ours;
  ours.create();
  const uint32_t menu = desktop.newWindow(), dialog = desktop.newWindow();
  desktop.set(menu, "_NET_WM_STATE", desktop.atom("_NET_WM_STATE_SKIP_PAGER"));
  desktop.set(dialog, "WM_TRANSIENT_FOR", uint32_t(ours.winId()));
  const std::tuple<const char*, uint32_t, bool> cases[] = {
      {"a menu that is no window", 0, true},
      {"a menu", menu, true},
      {"a dialog for this program", dialog, true},
      {"another program", desktop.newWindow(), false}};
  for (const auto& [name, active, comesBack] : cases) {
    desktop.set(desktop.root(), "_NET_ACTIVE_WINDOW", active);
    EXPECT_EQ(platform::willHaveFocusAgainOnX11(ours), comesBack) << name;
  }
  desktop.set(desktop.root(), "_NET_ACTIVE_WINDOW", 0);
  for (const char* elsewhere : {"_NET_SHOWING_DESKTOP", "_NET_CURRENT_DESKTOP"}) {
    desktop.set(desktop.root(), elsewhere, 1);
    EXPECT_FALSE(platform::willHaveFocusAgainOnX11(ours)) << elsewhere;
    desktop.set(desktop.root(), elsewhere, 0);
  }
  desktop.set(desktop.root(), "_NET_SHOWING_DESKTOP", 1);
  desktop.set(desktop.root(), "_NET_ACTIVE_WINDOW", uint32_t(ours.winId()));
  EXPECT_TRUE(platform::willHaveFocusAgainOnX11(ours)) << "opened again from there";
  desktop.set(desktop.root(), "_NET_SHOWING_DESKTOP", 0);
}

}  // namespace
