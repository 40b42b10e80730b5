// Counts the answers to what forms have sent. Lists in sight are read again then: what was refused
// may have changed something, too, and the form may be gone by now.
#pragma once

#include "kit/state/notifier.h"

namespace ui {

class SentForms : public kit::Notifier<int> {
 public:
  // Tells of a failure that no form can show any more; but nobody hears what somebody else has sent
  // before he signed in.
  void add(const std::exception_ptr& untold);

 protected:
  int build() override { return 0; }
};

extern const kit::NotifierProvider<SentForms> sentFormsProvider;

}  // namespace ui
