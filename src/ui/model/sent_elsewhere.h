// Counts what was sent by forms that were gone when the answer came. Lists in sight are read again
// then.
#pragma once

#include "kit/state/notifier.h"

namespace ui {

class SentElsewhere : public kit::Notifier<int> {
 public:
  // Tells of a failure; but nobody hears what somebody else has sent before he signed in.
  void add(const std::exception_ptr& error);

 protected:
  int build() override { return 0; }
};

extern const kit::NotifierProvider<SentElsewhere> sentElsewhereProvider;

}  // namespace ui
