// The few requests that go to the X server directly. Elsewhere they do nothing.
#pragma once

#include <QWindow>

#include "kit/instant.h"

namespace platform {

// The X server on this machine that shows the windows of this start.
struct X11Display {
  QString name;  // As ":1".
  // When somebody last pressed a key or moved the mouse there, on the clock that never jumps; zero
  // where the server does not know.
  kit::Duration lastUse{};
};

// Without a name when none answers: a terminal may still name that of a session that has ended. One
// elsewhere, as with `ssh -X`, is not asked: on a dead line that would hang.
X11Display localX11Display();

// From now on a held key is pressed again and again, and comes up once: otherwise the toolkit takes
// many of its repeats for a key that was let go.
void askX11ForHeldKeys();

// Asks the window manager to make the window active, as a wish of the user.
void activateOnX11(QWindow& window);

// Ends what keeps a window from another size, and the toolkit does not know: that it fills half of
// the screen, or was rolled up to its title bar. Without that bar nothing of it is in sight, and no
// task bar opens it again.
void freeSizeOnX11(QWindow& window);

// The X server's own, and its power saving. Each "on" wants its "off".
void suspendScreenSaverOnX11(bool on);

// Sets a window property to a text.
void setX11Text(QWindow& window, const char* property, const char* text);

// Whether the window manager has put the window into one of its own.
bool hasParentOnX11(QWindow& window);

// While this lives the X server answers nobody else: others see what changes meanwhile in one step,
// and nothing here may wait for them.
class OneStepOnX11 {
 public:
  OneStepOnX11();
  ~OneStepOnX11();
  OneStepOnX11(const OneStepOnX11&) = delete;
  OneStepOnX11& operator=(const OneStepOnX11&) = delete;
};

// A session manager hangs up as soon as it has said that the session ends. The library through
// which the toolkit hears it would then end the program in the middle of its goodbye.
void outliveSessionManagerOnX11();

// Whether the window gets the focus back by itself: it is in front of the user, and nobody else has
// the focus but a menu of the desktop, or a dialog that it opened for this program.
bool willHaveFocusAgainOnX11(QWindow& window);

}  // namespace platform
