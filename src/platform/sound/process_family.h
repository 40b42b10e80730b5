// This process and those that it has started, and these in turn.
#pragma once

#include <sys/types.h>

namespace platform {

bool isInOwnFamily(pid_t process);

}  // namespace platform
