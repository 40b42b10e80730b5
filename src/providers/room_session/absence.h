// Who comes back after a while does not expect to be seen and heard at once.
#pragma once

#include "kit/instant.h"
#include "kit/state/container.h"

namespace providers {

class Absence {
 public:
  explicit Absence(kit::Ref ref) : ref_(std::move(ref)) {}

  // The user is inside, or has come to the door by himself.
  void end();
  // He is back. After a long absence he sends nothing until he turns it on again.
  void judge();
  bool isShort() const;

 private:
  const kit::Ref ref_;
  kit::Instant seen_;  // when he was last there
};

}  // namespace providers
