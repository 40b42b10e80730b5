// Opens the program's realtime channel to a server of the test.
#pragma once

#include "fake_service/channel_address.h"
#include "providers/realtime/websocket_provider.h"
#include "testing/testing.h"

namespace fake_service {

inline void openChannel(const kit::Container& container, const StompServer& server) {
  const ChannelAddress address(server);
  container.holder(providers::webSocketNotifierProvider)->connect().detach();
  EXPECT_TRUE(testing_kit::waitUntil(
      [&] { return container.read(providers::webSocketNotifierProvider).isConnected(); }));
}

}  // namespace fake_service
