// The graphics driver takes as long to load as all else that the first frame needs, so it loads on
// another thread meanwhile. The context made with it is the one that all windows share: browser
// views, which come later if at all, draw only into such windows.
#pragma once

#include <thread>

#include <QOpenGLContext>

namespace host {

// Needs the application object, and outlives every window.
class Graphics {
 public:
  // Where there is no OpenGL, the program starts anew with these arguments and draws by itself.
  explicit Graphics(char** values);
  ~Graphics();

  // Before it has returned there may be no window.
  void finishLoading();

 private:
  QOpenGLContext shared_;
  std::thread loading_;
};

}  // namespace host
