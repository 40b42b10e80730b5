/*
 * Supplies the system's clock and randomness by default, typed by their base classes so that other
 * implementations fit in their place.
 */
#include "kit/state/basics.h"

namespace kit {

const Provider<std::shared_ptr<Clock>> clockProvider{
    "clock", [](Ref) -> std::shared_ptr<Clock> { return std::make_shared<SystemClock>(); }};

const Provider<std::shared_ptr<Random>> randomProvider{
    "random", [](Ref) -> std::shared_ptr<Random> { return std::make_shared<SystemRandom>(); }};

}  // namespace kit
