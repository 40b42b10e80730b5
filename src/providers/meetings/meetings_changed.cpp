#include "providers/meetings/meetings_changed.h"

namespace providers {

const kit::Cell<int> meetingsChangedProvider{"meetingsChanged", 0, kit::Keep::always};

void tellMeetingsChanged(const kit::state::Reader& values) {
  values.set(meetingsChangedProvider, values.read(meetingsChangedProvider) + 1);
}

}  // namespace providers
