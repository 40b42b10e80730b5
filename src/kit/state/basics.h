// The outside world as values, so that tests can put their own in place.
#pragma once

#include "kit/clock.h"
#include "kit/random.h"
#include "kit/state/container.h"

namespace kit {

extern const Provider<std::shared_ptr<Clock>> clockProvider;
extern const Provider<std::shared_ptr<Random>> randomProvider;

}  // namespace kit
