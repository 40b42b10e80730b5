#pragma once

#include <qpa/qwindowsysteminterface.h>

namespace testing_kit {

// The user turns to another program, or comes back.
inline void useAnotherProgram(bool on) {
  using Desktop = QWindowSystemInterface;
  Desktop::handleApplicationStateChanged<Desktop::SynchronousDelivery>(on ? Qt::ApplicationInactive
                                                                          : Qt::ApplicationActive);
}

}  // namespace testing_kit
