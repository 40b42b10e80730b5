// Follows what the same user does on other devices: a changed profile is read anew, and a session
// that a changed password has ended is ended here too.
#pragma once

#include "kit/state/container.h"
#include "kit/tasks.h"

namespace providers {

class ProfileSync : public std::enable_shared_from_this<ProfileSync> {
 public:
  explicit ProfileSync(kit::Ref ref) : ref_(std::move(ref)) {}

  void start();

 private:
  void sync();
  kit::Task<> verifySession();

  kit::Ref ref_;
  QString userId_;  // whose signals are heard
  QString known_;   // whose were heard last
  kit::Subscription profile_;
  kit::Subscription session_;
};

extern const kit::Provider<std::shared_ptr<ProfileSync>> profileSyncProvider;

}  // namespace providers
