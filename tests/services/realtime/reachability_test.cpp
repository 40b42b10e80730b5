#include "config/env_config.h"
#include "fake_service/http_server.h"
#include "services/realtime/reachability_service.h"
#include "testing/testing.h"

using namespace fake_service;
using namespace testing_kit;
using namespace std::chrono_literals;

namespace {

TEST(Reachability, OnlyTheServiceItselfCounts) {
  HttpServer server;
  const auto before = config::EnvConfig::current();
  auto environment = before;
  environment.apiBaseUrl = server.address();
  config::EnvConfig::replaceCurrent(environment);
  const auto clock = std::make_shared<kit::ManualClock>();
  services::ReachabilityService service(clock);

  const std::pair<ServerAnswer, bool> cases[] = {
      {{200, R"({"serverTime": 1})"}, true},
      {{503, R"({"serverTime": 1})"}, false},
      {{401, "{}"}, false},
      {{200, ""}, false},
      {{200, R"({"time": 1})"}, false},
      {{200, "<html>", "text/html"}, false},
  };
  for (const auto& [answer, reachable] : cases) {
    server.answer = [&](const ServerCall&) { return answer; };
    EXPECT_EQ(await(service.isBackendReachable()), reachable) << answer.body.toStdString();
  }
  EXPECT_NE(server.calls.at(0).target, server.calls.at(1).target);

  server.answer = [](const ServerCall&) { return ServerAnswer{.silent = true}; };
  const auto calls = server.calls.size();
  auto probe = service.isBackendReachable();
  ASSERT_TRUE(waitUntil([&] { return server.calls.size() > calls; }));
  clock->advance(3s);
  EXPECT_FALSE(await(std::move(probe)));
  config::EnvConfig::replaceCurrent(before);
}

}  // namespace
