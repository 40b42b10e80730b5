// While it lives, the program's realtime channel leads to a server of the test.
#pragma once

#include "config/env_config.h"
#include "fake_service/stomp_server.h"

namespace fake_service {

class ChannelAddress {
 public:
  explicit ChannelAddress(const StompServer& server) {
    auto environment = before_;
    environment.wsBaseUrl = server.address();
    config::EnvConfig::replaceCurrent(environment);
  }
  ~ChannelAddress() { config::EnvConfig::replaceCurrent(before_); }
  ChannelAddress(const ChannelAddress&) = delete;
  ChannelAddress& operator=(const ChannelAddress&) = delete;

 private:
  const config::EnvConfig before_ = config::EnvConfig::current();
};

}  // namespace fake_service
