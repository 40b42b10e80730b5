// The outside world as values, so that tests can put their own in place.
#pragma once

#include "kit/clock.h"
#include "kit/random.h"
#include "kit/state/container.h"

namespace kit {

inline const Provider<std::shared_ptr<Clock>> clockProvider{
    "clock", [](Ref) -> std::shared_ptr<Clock> { return std::make_shared<SystemClock>(); }};

inline const Provider<std::shared_ptr<Random>> randomProvider{
    "random", [](Ref) -> std::shared_ptr<Random> { return std::make_shared<SystemRandom>(); }};

}  // namespace kit
