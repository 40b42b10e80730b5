#include "core/utils/server_time.h"
#include "fake_service/fake_sender.h"
#include "providers/app/server_config_provider.h"
#include "testing/testing.h"

using namespace providers;
using namespace testing_kit;
using namespace Qt::StringLiterals;
using fake_service::FakeSender;
using kit::Json;

namespace {

TEST(ServerConfig, TakesOnlyWhatMakesSense) {
  const ServerConfig config(Json::parse(R"({
    "dialInNumbers": [" +1 555 ", "", 7], "googleAuthEnabled": "TRUE",
    "appUpdate": {"windows": {"latestVersion": "  ", "downloadUrl": "https://x.test"}, "linux": 3}})"));
  EXPECT_EQ(config.dialInNumbers(), QStringList{u"+1 555"_s});
  EXPECT_TRUE(config.googleAuthEnabled());
  EXPECT_EQ(config.updatePolicyFor(u"windows"_s),
            (AppUpdatePolicy{std::nullopt, std::nullopt, u"https://x.test"_s}));
  EXPECT_EQ(config.updatePolicyFor(u"linux"_s), std::nullopt);
  for (const Json& no : {Json("yes"), Json(1), Json()})
    EXPECT_FALSE(ServerConfig(Json{{"googleAuthEnabled", no}}).googleAuthEnabled());
}

TEST(ServerConfig, IsAskedForUntilTheServiceAnswers) {
  const auto service = std::make_shared<FakeSender>();
  const auto clock = std::make_shared<kit::ManualClock>();
  auto overrides = FakeSender::overrides(service);
  overrides.push_back(kit::overrideWith(
      kit::clockProvider, [&](kit::Ref) -> std::shared_ptr<kit::Clock> { return clock; }));
  const kit::Container container(overrides);
  const auto open = container.keep(googleAuthEnabledProvider);
  service->answer = [](const auto&) { return FakeSender::json(503, Json::object()); };
  EXPECT_FALSE(await(kit::future(container, serverConfigProvider)).isKnown());
  service->answer = [](const auto&) {
    return FakeSender::json(200, {{"googleAuthEnabled", true}});
  };
  EXPECT_FALSE(container.read(googleAuthEnabledProvider));
  clock->advance(std::chrono::minutes(1));
  EXPECT_TRUE(waitUntil([&] { return container.read(googleAuthEnabledProvider); }));
  clock->advance(std::chrono::hours(1));
  deliverEvents();
  EXPECT_EQ(service->calls.size(), 2);
}

TEST(ServerConfig, TheLastOneServesWithoutTheService) {
  const auto service = std::make_shared<FakeSender>();
  const auto storage = services::StorageService::inMemory();
  const auto load = [&] {
    auto overrides = FakeSender::overrides(service);
    overrides.back() =
        kit::overrideWith(services::storageServiceProvider, [&](kit::Ref) { return storage; });
    const kit::Container container(overrides);
    EXPECT_FALSE(container.read(googleAuthEnabledProvider) && service->calls.isEmpty());
    await(kit::future(container, serverConfigProvider));
    return container.read(googleAuthEnabledProvider);
  };
  service->answer = [](const auto&) { return FakeSender::json(503, Json::object()); };
  EXPECT_FALSE(load());
  const kit::SystemClock clock;
  const auto hourAhead = (clock.now() + std::chrono::hours(1)).millis();
  service->answer = [&](const auto&) {
    return FakeSender::json(
        200, {{"serverTime", std::to_string(hourAhead)}, {"googleAuthEnabled", true}});
  };
  EXPECT_TRUE(load());
  EXPECT_GT(core::serverNow(clock) - clock.now(), std::chrono::minutes(59));
  core::updateServerClockOffset(clock.now().millis(), clock);
  service->answer = [](const auto&) -> core::HttpResponse {
    throw core::HttpFailure(core::Trouble::offline);
  };
  EXPECT_TRUE(load());
}

}  // namespace
