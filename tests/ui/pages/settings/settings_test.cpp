#include "media/testing/fake_media.h"
#include "providers/account/account_service.h"
#include "providers/account/user_settings.h"
#include "providers/app/app_router.h"
#include "providers/choices/language.h"
#include "services/media/mic_test.h"
#include "ui/pages/auth/page_driver.h"

using namespace testing_kit;
using account_test::Json;
using fake_service::FakeSender;
using namespace Qt::StringLiterals;

namespace {

class SettingsPages : public account_test::Account {
 protected:
  using Account::Account;

  core::HttpResponse answerTo(const core::HttpRequest& call) override {
    if (call.path != u"/users/me/settings") return Account::answerTo(call);
    asked += call.method == "GET";
    if (call.method == "GET" && refused) return FakeSender::json(500, {{"message", "Not now"}});
    if (call.method != "GET") {
      if (refused) return FakeSender::json(500, Json::object());
      settings.update(std::get<Json>(call.body));
    }
    return FakeSender::json(200, settings);
  }
  void open(const QString& tab) {
    start();
    signIn(u"ana"_s);
    container.read(providers::appRouterProvider)->go(u"/settings?tab="_s + tab);
  }
  bool isPasscodeWanted() const {
    const auto known = container.read(providers::userSettingsProvider).data();
    return known && known->defaultRequirePasscode;
  }

  Json settings = Json::object();
  bool refused = false;
  int asked = 0;
};

TEST_F(SettingsPages, ARefusedSwitchGoesBackAndSaysSo) {
  open(u"security"_s);
  PageDriver page(container, {1280, 800});
  ASSERT_TRUE(waitUntil([&] { return container.read(providers::userSettingsProvider).hasData(); }));
  page.click(u"Require meeting passcode"_s);
  EXPECT_TRUE(waitUntil([&] { return settings.value("defaultRequirePasscode", false); }));
  refused = true;
  page.click(u"Require meeting passcode"_s);
  EXPECT_TRUE(page.shows(u"Could not save that setting"_s));
  EXPECT_TRUE(waitUntil([&] { return isPasscodeWanted(); }));
}

TEST_F(SettingsPages, SettingsThatDoNotComeAreAskedForAgain) {
  refused = true;
  open(u"security"_s);
  PageDriver page(container, {420, 800});
  ASSERT_TRUE(page.shows(u"Not now"_s));
  rest();
  EXPECT_EQ(asked, 1);
  refused = false;
  page.click(u"Retry"_s);
  EXPECT_TRUE(waitUntil([&] { return !page.find(u"Not now"_s); }));
  page.click(u"Require meeting passcode"_s);
  EXPECT_TRUE(waitUntil([&] { return settings.value("defaultRequirePasscode", false); }));
}

TEST_F(SettingsPages, WhatAnotherDeviceHasChangedIsThereOnTheNextVisit) {
  open(u"security"_s);
  PageDriver page(container, {1280, 800});
  ASSERT_TRUE(waitUntil([&] { return container.read(providers::userSettingsProvider).hasData(); }));
  const auto router = container.read(providers::appRouterProvider);
  router->go(u"/home"_s);
  rest();
  settings["defaultRequirePasscode"] = true;
  router->go(u"/settings?tab=security"_s);
  EXPECT_TRUE(waitUntil([&] { return isPasscodeWanted(); }));
  rest();
  EXPECT_EQ(asked, 2) << "once a visit";
}

TEST_F(SettingsPages, AnotherLanguageIsSpokenAtOnce) {
  open(u"general"_s);
  PageDriver page(container, {1280, 800});
  ASSERT_TRUE(page.shows(u"Time zone"_s));
  container.holder(providers::localeProvider)->setLocale(u"fr"_s);
  EXPECT_TRUE(page.shows(u"Fuseau horaire"_s));
  container.holder(providers::localeProvider)->setLocale(u"en"_s);
}

// The speaker plays until the test says that it has ended.
class SoundSettings : public SettingsPages {
 protected:
  SoundSettings()
      : SettingsPages(
            {kit::overrideWith(services::mediaClientProvider,
                               [](kit::Ref) { return std::make_shared<media::FakeMediaClient>(); }),
             kit::overrideWith(services::playSpeakerTestProvider,
                               [this](kit::Ref) { return [this](QString) { return play(); }; })}) {}

  kit::Task<> play() {
    isPlaying = true;
    co_await played;
  }

  bool isPlaying = false;
  kit::Completer<> played;
};

QQuickItem* above(QQuickItem* item, const char* property) {
  while (item && !item->property(property).isValid()) item = item->parentItem();
  return item;
}

TEST_F(SoundSettings, WhatIsPressedStaysWhereItIs) {
  open(u"audio-video"_s);
  PageDriver page(container, {1000, 500});
  ASSERT_TRUE(page.shows(u"Test Speaker"_s));
  rest();
  auto* const view = above(page.find(u"Test Speaker"_s), "contentY");
  const double end = view->property("contentHeight").toDouble() - view->height();
  view->setProperty("contentY", end);
  page.click(u"Test Speaker"_s);
  EXPECT_TRUE(waitUntil([&] { return isPlaying; }));
  rest();
  EXPECT_EQ(view->property("contentY").toDouble(), end);
  played.complete();

  page.click(u"Test Microphone"_s);
  ASSERT_TRUE(page.shows(u"Stop"_s));
  const auto row = above(page.find(u"Stop"_s), "busy")->parentItem()->childItems();
  EXPECT_GT(row.at(1)->width(), 50) << "the level";
}

}  // namespace
