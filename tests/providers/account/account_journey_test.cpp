#include <QNetworkAccessManager>
#include <QNetworkReply>

#include "core/session_flags.h"
#include "providers/account/auth_notifier.h"
#include "providers/account/email_verification.h"
#include "providers/account/profile_sync.h"
#include "providers/app/app_router.h"
#include "providers/joining/guest.h"
#include "providers/realtime/websocket_provider.h"
#include "testing/standin.h"
#include "testing/testing.h"

using namespace providers;
using namespace testing_kit;
using namespace Qt::StringLiterals;

namespace {

// One running program with a storage of its own.
struct Device {
  explicit Device(std::vector<kit::Override> more = {})
      : container([&] {
          more.push_back(kit::overrideWith(services::storageServiceProvider, [](kit::Ref) {
            return services::StorageService::inMemory();
          }));
          return more;
        }()) {
    container.read(appRouterProvider);
    container.read(profileSyncProvider);
    waitUntil([&] { return state().isUnauthenticated(); });
  }

  AuthState state() const { return container.read(authNotifierProvider); }
  std::shared_ptr<AuthNotifier> account() const { return container.holder(authNotifierProvider); }
  QString location() const { return container.read(appRouterProvider)->location(); }
  bool isOnline() const { return container.read(webSocketNotifierProvider).isConnected(); }
  bool signIn(const QString& name, const QString& password = u"palvora1"_s) {
    await(account()->login(name, password));
    return state().isAuthenticated() && waitUntil([&] { return isOnline(); });
  }

  kit::Container container;
};

class Journey : public testing::Test {
 protected:
  // Both devices hear the service's signals to their user, after so many connections of each.
  bool bothHear(int connections = 1) {
    return waitUntil([&] {
      const auto answer = service.get(u"/frames"_s);
      const auto& frames = answer.at("frames");
      return 2 * connections == std::count_if(frames.begin(), frames.end(), [](const auto& frame) {
               const auto* headers = kit::member(frame, "headers");
               return kit::textMember(frame, "command") == u"SUBSCRIBE"_s &&
                      kit::textMember(*headers, "destination")->endsWith(u"/session");
             });
    });
  }

  Standin service;
};

TEST_F(Journey, ANewUserRegistersVerifiesAndComesIn) {
  Device device;
  const auto email = u"new@example.com"_s;
  const auto password = u"long enough"_s;
  const auto answer =
      await(device.account()->registerUser(email, password, password, u"New"_s, u"User"_s, {}));
  ASSERT_TRUE(answer);
  EXPECT_EQ(device.container.read(emailAwaitingVerificationProvider), email);

  const auto api = device.container.read(emailVerificationApiProvider);
  const auto code = service.codeSentTo(email);
  const auto wrong = code == u"000000" ? u"000001"_s : u"000000"_s;
  EXPECT_EQ(await(api->verify(email, wrong)), EmailCodeResult::invalid);
  EXPECT_EQ(await(api->verify(email, code)), EmailCodeResult::verified);

  EXPECT_TRUE(device.signIn(email, password));
  EXPECT_EQ(device.state().user()->fullName(), u"New User"_s);
  await(device.account()->logout());
  EXPECT_FALSE(device.isOnline());
}

TEST_F(Journey, AChangedPasswordEndsTheSessionsOfOtherDevicesOnly) {
  Device here;
  Device elsewhere;
  ASSERT_TRUE(here.signIn(u"demo@example.com"_s));
  ASSERT_TRUE(elsewhere.signIn(u"demo@example.com"_s));
  ASSERT_TRUE(bothHear());
  EXPECT_EQ(await(here.account()->changePassword(u"palvora1"_s, u"palvora2"_s)), std::nullopt);
  EXPECT_TRUE(waitUntil([&] { return elsewhere.container.read(core::sessionRevokedProvider); }));
  EXPECT_EQ(elsewhere.container.read(core::sessionEndedReasonProvider),
            core::SessionEndedReason::passwordChanged);
  EXPECT_EQ(await(here.account()->refreshUserProfile()), std::nullopt);
  EXPECT_FALSE(here.container.read(core::sessionRevokedProvider));
}

TEST_F(Journey, AProfileChangedElsewhereIsSeenHereAlsoAfterADroppedLine) {
  Device here;
  Device elsewhere;
  ASSERT_TRUE(here.signIn(u"demo@example.com"_s));
  ASSERT_TRUE(elsewhere.signIn(u"demo@example.com"_s));
  const auto isSeen = [&](const QString& name) {
    EXPECT_EQ(await(here.account()->updateUserProfile(name, u"Name"_s)), std::nullopt);
    return waitUntil([&] { return elsewhere.state().user()->firstName == name; });
  };
  ASSERT_TRUE(bothHear());
  EXPECT_TRUE(isSeen(u"First"_s));
  service.post(u"/channel"_s, {{"drop", true}});
  ASSERT_TRUE(bothHear(2));
  EXPECT_TRUE(isSeen(u"Second"_s));
}

TEST_F(Journey, ALineThatDropsAfterTheTokenHasExpiredComesBack) {
  service.post(u"/tokens"_s, {{"accessSeconds", 1}});
  Device device;
  ASSERT_TRUE(device.signIn(u"demo@example.com"_s));
  service.post(u"/tokens"_s, {{"accessSeconds", 900}});
  await(kit::sleep(*device.container.read(kit::clockProvider), std::chrono::milliseconds(1100)));
  service.post(u"/channel"_s, {{"drop", true}});
  ASSERT_TRUE(waitUntil([&] { return !device.isOnline(); }));
  EXPECT_TRUE(waitUntil([&] { return device.isOnline(); }));
  EXPECT_TRUE(device.state().isAuthenticated());
}

TEST_F(Journey, SigningInWithGoogleGoesThroughTheBrowserUnlessHeGoesOnAsAGuest) {
  QNetworkAccessManager browser;
  QString opened;
  const services::GoogleSignInSettings settings{
      service.address("google"), u"palvora"_s, [&](const QUrl& address) {
        opened = address.toString(QUrl::FullyEncoded) + u"&login=yuki@example.com"_s;
        return true;
      }};
  Device device({kit::overrideWith(services::desktopGoogleAuthProvider, [&](kit::Ref ref) {
    return std::make_shared<services::DesktopGoogleAuth>(settings, ref.read(kit::clockProvider),
                                                         ref.read(kit::randomProvider));
  })});
  for (const bool isGuest : {true, false}) {
    auto signingIn = device.account()->loginWithGoogle();
    if (isGuest) enterAsGuest(device.container, u"m1"_s, u"Yuki"_s);
    const std::unique_ptr<QNetworkReply> page(browser.get(QNetworkRequest(QUrl(opened))));
    EXPECT_EQ(await(std::move(signingIn)), !isGuest);
  }
  EXPECT_EQ(device.state().user()->email, u"yuki@example.com"_s);
  EXPECT_EQ(device.location(), u"/");
}

}  // namespace
