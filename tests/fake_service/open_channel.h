// Opens the program's realtime channel to a server of the test.
#pragma once

#include "config/env_config.h"
#include "fake_service/stomp_server.h"
#include "providers/realtime/websocket_provider.h"
#include "testing/testing.h"

namespace fake_service {

inline void openChannel(const kit::Container& container, const StompServer& server) {
  const auto before = config::EnvConfig::current();
  auto environment = before;
  environment.wsBaseUrl = server.address();
  config::EnvConfig::replaceCurrent(environment);
  container.holder(providers::webSocketNotifierProvider)->connect().detach();
  EXPECT_TRUE(testing_kit::waitUntil(
      [&] { return container.read(providers::webSocketNotifierProvider).isConnected(); }));
  config::EnvConfig::replaceCurrent(before);
}

}  // namespace fake_service
