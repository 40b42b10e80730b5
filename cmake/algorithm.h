// The <algorithm> of GCC 12 uses what it calls deprecated, and Clang tells everybody who sorts.
#pragma once

#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wdeprecated-declarations"
#include <algorithm>
#pragma GCC diagnostic pop
