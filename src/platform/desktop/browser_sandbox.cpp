#include "platform/desktop/browser_sandbox.h"

#include <sched.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cerrno>

#include <QOpenGLContext>

namespace platform {
namespace {

// What the browser shuts its pages in with. Containers often forbid it.
bool hasUserNamespaces() {
  const pid_t child = fork();
  if (child == 0) _exit(unshare(CLONE_NEWUSER) == 0 ? 0 : 1);
  int status = 1;
  while (child > 0 && waitpid(child, &status, 0) < 0 && errno == EINTR) {
  }
  return child > 0 && status == 0;
}

bool canShutIn() {
  if (qEnvironmentVariableIntValue("QTWEBENGINE_DISABLE_SANDBOX") == 1) return true;
  return geteuid() != 0 && hasUserNamespaces();
}

}  // namespace

bool canEmbedBrowser() {
  static const bool isSafe = canShutIn();
  return isSafe && QOpenGLContext::globalShareContext();
}

}  // namespace platform
