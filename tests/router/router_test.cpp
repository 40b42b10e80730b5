#include "router/router.h"

#include "testing/testing.h"

using namespace Qt::StringLiterals;
using namespace testing_kit;
using router::Router;

namespace {

QStringList openPages(const Router& router) {
  QStringList names;
  for (const auto& page : router.pages()) names += page.match.route->name;
  return names;
}

TEST(Router, PushesPagesAboveOthersAndBringsTheirResult) {
  Router router;
  router.go(u"/home"_s);
  auto result = router.push(u"/meetings/42"_s);
  EXPECT_EQ(openPages(router), (QStringList{"home", "meetingDetails"}));
  EXPECT_EQ(router.pages().back().match.inputs.value(u"meetingId"_s), u"42"_s);
  router.pop(7);
  EXPECT_EQ(await(std::move(result)).toInt(), 7);
  EXPECT_EQ(openPages(router), QStringList{"home"});

  auto swept = router.push(u"/meetings/42"_s);
  router.go(u"/recent-meetings"_s);
  EXPECT_FALSE(await(std::move(swept)).isValid()) << "a page that is swept away ends its push";
}

TEST(Router, ShellBranchesShareOnePageAndRememberWhereTheyWere) {
  Router router;
  router.go(u"/home"_s);
  const int shell = router.pages().front().key;
  router.go(u"/settings?tab=audio"_s);
  router.goBranch(0);
  EXPECT_EQ(router.location(), u"/home");
  router.goBranch(4);
  EXPECT_EQ(router.location(), u"/settings?tab=audio");
  EXPECT_EQ(router.pages().front().key, shell);
  router.go(u"/login"_s);
  router.go(u"/home"_s);
  EXPECT_NE(router.pages().front().key, shell);
  EXPECT_TRUE(router.branches()[4].location.isEmpty());
}

TEST(Router, AMeetingsLinkIsTriedAgainWhenItIsOpenedAgain) {
  Router router;
  const auto keysOf = [&](const QString& location) {
    router.go(location);
    const int first = router.pages().back().key;
    router.go(location);
    return std::pair(first, router.pages().back().key);
  };
  const auto [first, second] = keysOf(u"/join/123?pwd=MTIz"_s);
  EXPECT_NE(first, second);
  EXPECT_EQ(router.pages().size(), 1);
  const auto [before, after] = keysOf(u"/recent-meetings"_s);
  EXPECT_EQ(before, after);
}

TEST(Router, APageMayRefuseItsExitLaterAndTheNewestNavigationWins) {
  kit::Completer<bool> answer;
  Router router({.redirect = {}, .mayLeave = [&](const auto&) -> kit::Task<bool> {
                   return [](kit::Completer<bool> answer) -> kit::Task<bool> {
                     co_return co_await answer;
                   }(answer);
                 }});
  router.go(u"/room/7"_s);
  router.go(u"/home"_s);
  EXPECT_EQ(router.location(), u"/room/7") << "still asking";
  const auto refused = std::exchange(answer, {});
  refused.complete(false);
  EXPECT_EQ(router.location(), u"/room/7");
  router.go(u"/home"_s);
  router.go(u"/recent-meetings"_s);
  answer.complete(true);
  EXPECT_EQ(router.location(), u"/recent-meetings");
}

TEST(Router, UnknownLocationsLeadHomeAndARefreshAsksTheRulesAgain) {
  bool signedIn = true;
  Router router({.redirect = [&](const QString& path) -> std::optional<QString> {
                   if (!signedIn && path != u"/login" && path != u"/guest-join") return u"/login"_s;
                   return std::nullopt;
                 },
                 .mayLeave = {}});
  for (const auto& unknown : {u"/nowhere"_s, u"/join"_s, u"/room//preview"_s, u"100%"_s}) {
    router.go(unknown);
    EXPECT_EQ(router.location(), u"/home") << unknown.toStdString();
  }
  // A page that everybody may see lies above one of the user's own.
  router.push(u"/guest-join"_s).detach();
  signedIn = false;
  router.refresh();
  EXPECT_EQ(router.location(), u"/guest-join");
  router.pop();
  EXPECT_EQ(router.location(), u"/login");
}

}  // namespace
