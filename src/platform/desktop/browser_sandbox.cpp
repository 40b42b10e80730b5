#include "platform/desktop/browser_sandbox.h"

#include <fcntl.h>
#include <sched.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cerrno>

#include <QOpenGLContext>

namespace platform {
namespace {

// What the browser shuts its pages in with. Containers often forbid it, or some of it. Ubuntu lets
// programs make a user namespace, but set nothing in it.
bool hasUserNamespaces() {
  const pid_t child = fork();
  if (child == 0) {
    const bool isMade = unshare(CLONE_NEWUSER | CLONE_NEWPID | CLONE_NEWNET) == 0;
    _exit(isMade && open("/proc/self/setgroups", O_WRONLY) >= 0 ? 0 : 1);
  }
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
