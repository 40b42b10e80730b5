#include "providers/account/user_settings.h"

#include <QTimer>

#include "core/network/api_client.h"
#include "fake_service/fake_sender.h"
#include "providers/account/auth_notifier.h"
#include "testing/testing.h"

using namespace providers;
using namespace testing_kit;
using namespace Qt::StringLiterals;
using namespace std::chrono_literals;
using data::UserSettings;
using fake_service::FakeSender;
using kit::Json;

namespace {

const kit::Cell<QString> settingsOwnerProvider{"settingsOwner", u"7"_s};

class Settings : public testing::Test {
 protected:
  Settings() {
    service->answer = [this](const core::HttpRequest& call) {
      if (refuses) return FakeSender::json(500, {{"message", "No"}});
      if (call.method == "PUT") {
        const Json change = std::get<Json>(call.body);
        sent += QString::fromStdString(change.dump());
        kept.update(change);
        if (answerIsLost) throw core::HttpFailure(core::Trouble::offline);
      }
      return FakeSender::json(200, call.method == "PUT" && answer ? *answer : kept);
    };
  }
  std::optional<UserSettings> shown() { return container.read(userSettingsProvider).data(); }
  bool settles() {
    return waitUntil([&] { return !container.read(userSettingsProvider).isLoading(); });
  }
  template <typename T>
  kit::Task<> set(T UserSettings::* setting, std::type_identity_t<T> value) {
    return container.holder(userSettingsProvider)->set(setting, std::move(value));
  }

  bool refuses = false;
  bool answerIsLost = false;
  std::optional<Json> answer;  // to a change, in place of all settings
  Json kept{{"autoRecord", true}, {"timeZone", "Asia/Kolkata"}};
  QStringList sent;
  std::shared_ptr<FakeSender> service = std::make_shared<FakeSender>();
  kit::Container container{[this] {
    auto overrides = FakeSender::overrides(service);
    overrides.push_back(kit::overrideWith(
        accountIdProvider, [](kit::Ref ref) { return ref.watch(settingsOwnerProvider); }));
    return overrides;
  }()};
};

TEST_F(Settings, AreChangedOneByOneAndShownAtOnce) {
  EXPECT_FALSE(shown());
  ASSERT_TRUE(settles());
  EXPECT_TRUE(shown()->autoRecord);

  const kit::Completer<> answering;
  service->gate = answering;
  const auto off = set(&UserSettings::autoRecord, false);
  EXPECT_FALSE(shown()->autoRecord);
  // Back again before the service has answered: it must hear of both.
  const auto on = set(&UserSettings::autoRecord, true);
  const auto zone = set(&UserSettings::timeZone, std::nullopt);
  EXPECT_TRUE(shown()->autoRecord && !shown()->timeZone);
  EXPECT_FALSE(off.done());
  answering.complete();
  ASSERT_TRUE(waitUntil([&] { return off.done() && on.done() && zone.done(); }));
  EXPECT_THAT(sent, testing::ElementsAre(uR"({"autoRecord":false})"_s, uR"({"autoRecord":true})"_s,
                                         uR"({"timeZone":null})"_s));
  EXPECT_TRUE(shown()->autoRecord && !shown()->timeZone);
}

TEST_F(Settings, ARefusedChangeGoesBack) {
  ASSERT_TRUE(settles());
  refuses = true;
  const kit::Completer<> answering;
  service->gate = answering;
  auto refused = set(&UserSettings::autoRecord, false);
  EXPECT_FALSE(shown()->autoRecord);
  answering.complete();
  EXPECT_THROW(await(std::move(refused)), std::exception);
  EXPECT_TRUE(shown()->autoRecord);
  container.invalidate(userSettingsProvider);
  ASSERT_TRUE(settles());
  EXPECT_TRUE(container.read(userSettingsProvider).hasError() && shown()->autoRecord);
}

TEST_F(Settings, AChangeHoldsAlthoughItsAnswerIsLost) {
  ASSERT_TRUE(settles());
  answerIsLost = true;
  await(set(&UserSettings::autoRecord, false));
  EXPECT_FALSE(shown()->autoRecord);
}

TEST_F(Settings, AShortAnswerLeavesTheOthersAsTheyAre) {
  ASSERT_TRUE(settles());
  for (const auto& said : {Json{{"success", true}}, Json{{"autoCopyInvitation", true}},
                           Json{{"data", {{"autoCopyInvitation", true}}}}}) {
    answer = said;
    await(set(&UserSettings::autoCopyInvitation, !shown()->autoCopyInvitation));
    EXPECT_TRUE(shown()->autoRecord) << said.dump();
    EXPECT_EQ(shown()->timeZone, u"Asia/Kolkata"_s) << said.dump();
  }
}

// A switch set before the settings are there changes that one alone, also when the program ends
// then.
TEST_F(Settings, AChangeMayComeBeforeTheFirstLoad) {
  const kit::Completer<> answering;
  service->gate = answering;
  set(&UserSettings::defaultWaitingRoom, true).detach();
  QTimer::singleShot(50ms, [answering] { answering.complete(); });
  container.read(core::apiClientProvider)->finishChanges();
  EXPECT_EQ(sent, QStringList{uR"({"defaultWaitingRoom":true})"_s});
  EXPECT_TRUE(shown()->autoRecord && shown()->defaultWaitingRoom);
}

TEST_F(Settings, BelongToWhoIsSignedIn) {
  ASSERT_TRUE(settles());
  const kit::Completer<> answering;
  service->gate = answering;
  const auto first = set(&UserSettings::autoRecord, false);
  auto queued = set(&UserSettings::autoCopyInvitation, true);
  ASSERT_TRUE(waitUntil([&] { return service->calls.size() == 2; }));
  container.set(settingsOwnerProvider, u"8"_s);
  EXPECT_FALSE(shown());
  service->gate.reset();
  answering.complete();
  EXPECT_THROW(await(std::move(queued)), std::exception);
  ASSERT_TRUE(settles());
  EXPECT_EQ(sent.size(), 1);
  container.set(settingsOwnerProvider, QString());
  EXPECT_FALSE(shown());
}

}  // namespace
