#include "providers/account/plan_limits.h"

#include "providers/account/account_service.h"

using namespace providers;
using namespace testing_kit;
using namespace Qt::StringLiterals;
using account_test::Json;
using fake_service::FakeSender;

namespace {

class PlanGates : public account_test::Account {
 protected:
  core::HttpResponse answerTo(const core::HttpRequest& call) override {
    return call.path == u"/entitlements" ? FakeSender::json(status, {{"entitlements", granted}})
                                         : Account::answerTo(call);
  }
  // One letter for each gate that is open.
  std::string open() {
    const std::pair<char, const kit::Provider<bool>&> gates[] = {
        {'c', canRecordProvider},        {'l', planAllowsLocalRecordingProvider},
        {'h', planAllowsCoHostProvider}, {'b', planAllowsVirtualBackgroundProvider},
        {'d', planAllowsDialInProvider}, {'w', waitingRoomUiEnabledProvider}};
    std::string letters;
    for (const auto& [letter, gate] : gates)
      if (container.read(gate)) letters += letter;
    return letters;
  }

  int status = 200;
  Json granted = Json::object();
};

TEST_F(PlanGates, AreClosedByThePlanOnlyAndByNobodyElsesPlan) {
  const struct {
    Json granted;
    std::string open;
  } plans[] = {
      // Nothing that is known, so nothing is forbidden.
      {Json::object(), "clhbdw"},
      {{{"recording", {{"cloud", true}}}}, "clhbdw"},
      {{{"meeting.participants.max", 100}}, "hbdw"},
      {{{"feature.cloud_recording", "FULL"},
        {"feature.local_recording", "LIMITED"},
        {"feature.virtual_background", "full"},
        {"meeting.cohosts.max", -1}},
       "clhbdw"},
      {{{"feature.cloud_recording", "NONE"},
        {"feature.local_recording", "NONE"},
        {"feature.virtual_background", "NONE"},
        {"feature.dial_in", "NONE"},
        {"feature.waiting_room", "NONE"},
        {"meeting.cohosts.max", 0}},
       ""},
      // As a plan has them.
      {{{"packageCode", "team"},
        {"limits", {{"meeting.cohosts.max", {{"base", 0}, {"effective", 5}}}}},
        {"features",
         {{"cloud_recording", true}, {"feature.local_recording", "FULL"}, {"dial_in", false}}}},
       "clhbw"},
  };
  start();
  EXPECT_EQ(open(), "clhbdw") << "nobody is signed in";
  signIn(u"ana"_s);
  for (const auto& plan : plans) {
    granted = plan.granted;
    container.invalidate(planLimitsProvider);
    ASSERT_TRUE(waitUntil([&] { return !container.read(planLimitsProvider).isLoading(); }));
    EXPECT_EQ(open(), plan.open);
  }

  status = 500;
  signIn(u"bob"_s);
  EXPECT_EQ(open(), "clhbdw") << "his plan is not known yet";
  EXPECT_ANY_THROW(await(kit::future(container, planLimitsProvider)));
  EXPECT_EQ(open(), "clhbdw") << "his plan cannot be loaded";
}

}  // namespace
