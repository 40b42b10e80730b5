#include "providers/app/link_intake.h"

#include "core/session_flags.h"
#include "providers/app/app_router.h"
#include "testing/testing.h"

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;
using providers::LinkIntake;

namespace {

class Links : public testing::Test {
 protected:
  std::shared_ptr<kit::ManualClock> clock = std::make_shared<kit::ManualClock>();
  std::shared_ptr<router::Router> router = std::make_shared<router::Router>();
  kit::Container container{{
      kit::overrideWith(kit::clockProvider,
                        [this](kit::Ref) -> std::shared_ptr<kit::Clock> { return clock; }),
      kit::overrideWith(providers::appRouterProvider, [this](kit::Ref) { return router; }),
  }};
  std::shared_ptr<LinkIntake> links = container.read(providers::linkIntakeProvider);

  QString after(const QString& link) {
    router->go(u"/recent-meetings"_s);
    links->handle(link);
    return router->location();
  }
};

TEST_F(Links, LeadToMeetingsAndPlaces) {
  const std::pair<QString, QString> cases[] = {
      {u"https://meet.example.org/join/ABC"_s, u"/join/ABC"_s},
      {u"https://meet.example.org/join/ABC?pwd=c2VjcmV0"_s, u"/join/ABC?pwd=c2VjcmV0"_s},
      {u"mondara://ABC"_s, u"/join/abc"_s},
      {u"mondara://join/A%2FB"_s, u"/join/A%2FB"_s},
      {u"mondara://sso?ticket=a%26b&x=1"_s, u"/sso?ticket=a%26b"_s},
      {u"mondara-qa://Reset-Password/?token=t"_s, u"/reset-password?token=t"_s},
      {u"mondara://accept-invite?token=t"_s, u"/accept-invite?token=t"_s},
      {u"mondara://decline-invite"_s, u"/decline-invite?token="_s},
      {u"https://meet.example.org/sso?ticket=t"_s, u"/recent-meetings"_s},
      {u"https://meet.example.org/about"_s, u"/recent-meetings"_s},
      {u"mailto:someone@example.org"_s, u"/recent-meetings"_s},
      {u"100%"_s, u"/recent-meetings"_s},
  };
  for (const auto& [link, location] : cases) EXPECT_EQ(after(link), location) << link.toStdString();
}

TEST_F(Links, NeverLeadPastTheJoinPage) {
  const QString nowhere = u"/recent-meetings"_s;
  const std::pair<QString, QString> cases[] = {
      {u"mondara://room/ABC"_s, u"/join/ABC"_s},
      {u"mondara://room/ABC/"_s, u"/join/ABC"_s},
      {u"mondara://room/ABC/%20/?"_s, u"/join/ABC"_s},
      {u"mondara:/room/ABC/"_s, u"/join/ABC"_s},
      {u"mondara://profile/delete-account/"_s, u"/join/delete-account"_s},
      {u"mondara://join/"_s, nowhere},
      {u"https://meet.example.org/room/join"_s, nowhere},
      {u"https://meet.example.org/room/join/"_s, nowhere},
      {u"https://meet.example.org/join/%20"_s, nowhere},
      {u"https://meet.example.org/join/%2E%2E"_s, nowhere},
      {u"https://meet.example.org/join/..%2Froom%2FABC"_s, u"/join/%2Froom%2FABC"_s},
  };
  for (const auto& [link, location] : cases) EXPECT_EQ(after(link), location) << link.toStdString();
}

TEST_F(Links, TheSameLinkCountsOnceWithinThreeSeconds) {
  const QString link = u"mondara://join/123"_s;
  EXPECT_EQ(after(link), u"/join/123");
  clock->advance(2s);
  EXPECT_EQ(after(link), u"/recent-meetings");
  clock->advance(2s);
  EXPECT_EQ(after(link), u"/join/123");
}

TEST_F(Links, WaitWhileTheUserIsToldThatHisSessionHasEnded) {
  container.set(core::sessionRevokedProvider, true);
  EXPECT_EQ(after(u"mondara://join/123"_s), u"/recent-meetings");
  EXPECT_EQ(after(u"mondara://join/456"_s), u"/recent-meetings");
  container.set(core::sessionRevokedProvider, false);
  EXPECT_EQ(router->location(), u"/join/456");
}

TEST(LaunchLink, IsTheFirstArgumentThatIsAKnownLink) {
  EXPECT_EQ(LinkIntake::launchLink(
                {u"--flag"_s, u"mailto:x@example.org"_s, u"HTTPS://example.org/join/1"_s}),
            u"HTTPS://example.org/join/1"_s);
  EXPECT_EQ(LinkIntake::launchLink({u"--flag"_s}), std::nullopt);
}

}  // namespace
