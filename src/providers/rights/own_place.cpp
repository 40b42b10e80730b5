#include "providers/rights/own_place.h"

namespace providers {

const kit::Cell<OwnPlace> ownPlaceProvider{"ownPlace", {}, kit::Keep::always};

}  // namespace providers
