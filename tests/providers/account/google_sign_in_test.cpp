#include <QNetworkAccessManager>
#include <QNetworkReply>

#include "kit/uri.h"
#include "services/google_sign_in/google_sign_in_service.h"
#include "testing/testing.h"

using namespace services;
using namespace testing_kit;
using namespace std::chrono_literals;
using namespace Qt::StringLiterals;

namespace {

struct Return {
  const char* name;
  QString query;  // "STATE" stands for the right one
  int status;
  QString result;  // the code, an error text, or empty when the user gave up
};

class GoogleSignIn : public testing::Test {
 protected:
  kit::Task<std::optional<DesktopAuthCode>> authorize() { return auth.authorize(); }

  // What the browser is told when it comes back.
  int comeBack(const QString& query) {
    const auto asked = *kit::Uri::parse(opened.toString(QUrl::FullyEncoded));
    QString returned = query;
    returned.replace(u"STATE"_s, *asked.queryValue(u"state"));
    const QUrl address(*asked.queryValue(u"redirect_uri") + u"/?"_s + returned);
    const std::unique_ptr<QNetworkReply> reply(browser.get(QNetworkRequest(address)));
    waitUntil([&] { return reply->isFinished(); });
    return reply->attribute(QNetworkRequest::HttpStatusCodeAttribute).toInt();
  }

  QUrl opened;
  bool hasBrowser = true;
  QNetworkAccessManager browser;
  std::shared_ptr<kit::ManualClock> clock = std::make_shared<kit::ManualClock>();
  DesktopGoogleAuth auth{{u"https://accounts.example/auth?old=1"_s, u"client 1"_s,
                          [this](const QUrl& address) {
                            opened = address;
                            return hasBrowser;
                          }},
                         clock,
                         std::make_shared<kit::SystemRandom>()};
};

class GoogleReturn : public GoogleSignIn, public testing::WithParamInterface<Return> {};

TEST_P(GoogleReturn, EndsTheSignIn) {
  const auto& [name, query, status, expected] = GetParam();
  auto task = authorize();
  EXPECT_EQ(comeBack(query), status);
  QString result;
  try {
    if (const auto code = await(std::move(task))) result = code->code;
  } catch (const DesktopGoogleAuthException& error) {
    result = QString::fromUtf8(error.what());
  }
  EXPECT_EQ(result, expected);
}

const Return returns[] = {
    {"WithACode", u"code=a%2Fb&state=STATE"_s, 200, u"a/b"_s},
    {"WithoutACode", u"code=&state=STATE"_s, 400, {}},
    {"Declined", u"error=access_denied&state=STATE"_s, 400, {}},
    {"Refused", u"error=server_error&state=STATE"_s, 400,
     u"Google refused the sign-in: server_error"_s},
};
INSTANTIATE_TEST_SUITE_P(Browser, GoogleReturn, testing::ValuesIn(returns),
                         [](const auto& info) { return info.param.name; });

TEST_F(GoogleSignIn, AsksForOneAccountWithAProofOfItsOwn) {
  auto task = authorize();
  const auto asked = *kit::Uri::parse(opened.toString(QUrl::FullyEncoded));
  EXPECT_EQ(asked.queryValue(u"old"), std::nullopt);
  EXPECT_EQ(asked.queryValue(u"client_id"), u"client 1"_s);
  EXPECT_EQ(asked.queryValue(u"prompt"), u"select_account"_s);
  EXPECT_EQ(asked.queryValue(u"state")->size(), 24);
  EXPECT_EQ(asked.queryValue(u"code_challenge")->size(), 43);
  comeBack(u"code=1&state=STATE"_s);
  EXPECT_EQ(await(std::move(task))->codeVerifier.size(), 64);
}

TEST_F(GoogleSignIn, GoesOnWhateverOthersAskHere) {
  auto task = authorize();
  for (const auto* other : {"", "code=1", "code=1&state=other", "error=access_denied"})
    EXPECT_EQ(comeBack(QString::fromLatin1(other)), 400) << other;
  EXPECT_EQ(comeBack(u"code=2&state=STATE"_s), 200);
  EXPECT_EQ(await(std::move(task))->code, u"2"_s);
}

TEST_F(GoogleSignIn, GivesUpWithoutABrowserAndAfterThreeMinutes) {
  hasBrowser = false;
  EXPECT_THROW(await(authorize()), DesktopGoogleAuthException);
  hasBrowser = true;
  auto task = authorize();
  clock->advance(179s);
  EXPECT_FALSE(task.done());
  clock->advance(1s);
  EXPECT_THROW(await(std::move(task)), DesktopGoogleAuthException);
}

TEST_F(GoogleSignIn, IsGivenUpAndStartedAnewAtOnce) {
  auto closed = authorize();
  auth.cancel();
  EXPECT_FALSE(await(std::move(closed)));
  auto again = authorize();
  comeBack(u"code=2&state=STATE"_s);
  EXPECT_EQ(await(std::move(again))->code, u"2"_s);
}

}  // namespace
