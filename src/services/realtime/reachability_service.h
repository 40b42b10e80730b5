// Whether the meeting service itself answers. Asks apart from the service client: no token, no log.
#pragma once

#include "core/network/http.h"
#include "kit/state/basics.h"

namespace services {

class ReachabilityService {
 public:
  explicit ReachabilityService(std::shared_ptr<kit::Clock> clock);
  virtual ~ReachabilityService() = default;

  // Never fails; every failure is a no.
  virtual kit::Task<bool> isBackendReachable();

 private:
  std::shared_ptr<kit::Clock> clock_;
  std::shared_ptr<core::HttpSender> network_;
  std::int64_t lastProbe_ = 0;
};

extern const kit::Provider<std::shared_ptr<ReachabilityService>> reachabilityServiceProvider;

}  // namespace services
