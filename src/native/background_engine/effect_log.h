// Lines about camera backgrounds on standard error: "[bg-effect][info] ...".
#pragma once

#include <string>

namespace native {

void logEffect(const char* level, const std::string& message);

}  // namespace native
