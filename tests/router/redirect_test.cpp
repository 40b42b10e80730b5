#include "router/redirect.h"
#include "testing/testing.h"

using namespace Qt::StringLiterals;
using router::RedirectInput;

namespace {

const RedirectInput signedOut{};
const RedirectInput loading{.isLoading = true};
const RedirectInput member{.isAuthenticated = true, .user = router::SignedInUser{}};
const RedirectInput admin{.isAuthenticated = true, .user = router::SignedInUser{.isAdmin = true}};
const RedirectInput needsPassword{
    .isAuthenticated = true,
    .user = router::SignedInUser{.passwordLoginEnabled = false, .provisionedVia = u"PORTAL_SSO"_s}};
const RedirectInput left{.isAuthenticated = true,
                         .user = router::SignedInUser{},
                         .hasLeftMeeting = [](const QString& id) { return id == u"M1"; }};

TEST(Redirect, LeadsEverybodyToWhereHeMayBe) {
  const struct {
    const char* who;
    const RedirectInput& input;
    const char* location;
    const char* expected;  // null: stays
  } cases[] = {
      {"signed out", signedOut, "/home", "/login"},
      {"signed out", signedOut, "/join/ABC", nullptr},
      {"signed out", signedOut, "/guest-join", nullptr},
      {"signed out", signedOut, "/admin/users", "/home"},
      {"loading", loading, "/home", "/"},
      {"loading", loading, "/", nullptr},
      {"loading", loading, "/join/ABC", nullptr},
      {"member", member, "/login", "/home"},
      {"member", member, "/reset-password", nullptr},
      {"member", member, "/host-management", "/home"},
      {"admin", admin, "/host-management", nullptr},
      {"admin", admin, "/plan-subscription/manage", "/home"},
      {"needs a password", needsPassword, "/home", "/profile/change-password"},
      {"needs a password", needsPassword, "/join/ABC", nullptr},
      {"left M1", left, "/room/M1/preview", "/join/M1?rejoin=1"},
      {"left M1", left, "/room/M2", nullptr},
  };
  for (const auto& [who, input, location, expected] : cases) {
    const auto target = router::redirect(QString::fromUtf8(location), input);
    EXPECT_EQ(target.value_or(u"stays"_s), QString::fromUtf8(expected ? expected : "stays"))
        << who << " at " << location;
  }
}

TEST(Redirect, ANarrowWindowSkipsTheLandingPage) {
  EXPECT_EQ(router::redirect(u"/landing"_s, {.windowWidth = 800}), u"/login");
  EXPECT_EQ(router::redirect(u"/landing"_s, {.windowWidth = 1000}), std::nullopt);
}

}  // namespace
