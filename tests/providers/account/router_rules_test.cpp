#include "providers/account/account_service.h"
#include "providers/app/app_router.h"
#include "providers/joining/room_guards.h"

using namespace account_test;
using namespace testing_kit;

namespace {

class AppRouter : public Account {
 protected:
  QString location() const { return router->location(); }
  QString goTo(const QString& location) {
    router->go(location);
    return router->location();
  }

  std::shared_ptr<router::Router> router = container.read(providers::appRouterProvider);
};

TEST_F(AppRouter, FollowsTheAccount) {
  EXPECT_EQ(goTo(u"/home"_s), u"/") << "nobody knows yet who is there";
  start();
  EXPECT_EQ(goTo(u"/home"_s), u"/login");
  signIn(u"ana"_s);
  EXPECT_EQ(location(), u"/home");
  await(account()->logout());
  EXPECT_EQ(location(), u"/") << "from where the splash page leads on";
}

// What a page does after its sign-in must not depend on the page.
TEST_F(AppRouter, TakesTheSignInPageAwayBeforeTheSignInHasEnded) {
  start();
  goTo(u"/login"_s);
  QString after;
  [](auto account, auto router, QString* after) -> kit::Task<> {
    co_await account->login(u"ana"_s, u"secret"_s);
    *after = router->location();
    router->go(u"/join/42"_s);
  }(account(), router, &after)
                                                       .detach();
  ASSERT_TRUE(waitUntil([&] { return !after.isEmpty(); }));
  EXPECT_EQ(after, u"/home");
  EXPECT_EQ(location(), u"/join/42");
}

TEST_F(AppRouter, AFailureKeepsTheUserWhereHeIs) {
  start();
  signIn(u"ana"_s);
  goTo(u"/profile/edit"_s);
  refusal = FakeSender::json(500, Json::object());
  EXPECT_TRUE(await(account()->updateUserProfile(u"A"_s, u"B"_s)));
  EXPECT_EQ(location(), u"/profile/edit");
}

TEST_F(AppRouter, RemembersWhereAMeetingWasEnteredFromAndLeavesItForGood) {
  start();
  signIn(u"ana"_s);
  for (const auto& place : {u"/home"_s, u"/meetings/42"_s, u"/room/a%2Fb"_s}) goTo(place);
  EXPECT_EQ(container.read(providers::meetingOriginProvider), u"/meetings/42"_s);

  const auto guard = container.holder(providers::roomReentryGuardProvider);
  guard->markLeft(u"a/b"_s);
  goTo(u"/home"_s);
  EXPECT_EQ(goTo(u"/room/a%2Fb/preview"_s), u"/join/a%2Fb?rejoin=1");
  guard->allowRejoin(u"a/b"_s);
  EXPECT_EQ(goTo(u"/room/a%2Fb"_s), u"/room/a%2Fb");
}

TEST_F(AppRouter, OnlyTheNewestRoomDecidesAboutItsExit) {
  start();
  signIn(u"ana"_s);
  const auto coordinator = container.read(providers::roomExitCoordinatorProvider);
  const auto answer = [](bool mayLeave) {
    return [mayLeave] {
      return [](bool mayLeave) -> kit::Task<bool> { co_return mayLeave; }(mayLeave);
    };
  };
  auto older = coordinator->registerHandler(answer(true));
  auto newer = coordinator->registerHandler(answer(false));
  older.cancel();
  goTo(u"/room/42"_s);
  EXPECT_EQ(goTo(u"/home"_s), u"/room/42");
  newer.cancel();
  EXPECT_EQ(goTo(u"/home"_s), u"/home");
}

TEST_F(AppRouter, ANarrowWindowHasNoLandingPage) {
  start();
  EXPECT_EQ(goTo(u"/landing"_s), u"/landing");
  container.set(providers::windowWidthProvider, 800);
  EXPECT_EQ(goTo(u"/landing"_s), u"/login");
}

}  // namespace
