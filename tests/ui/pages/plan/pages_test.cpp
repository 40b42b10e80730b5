#include <QNetworkAccessManager>
#include <QNetworkReply>

#include "providers/account/auth_notifier.h"
#include "providers/account/plan_limits.h"
#include "providers/app/app_router.h"
#include "providers/app/app_update.h"
#include "testing/standin.h"
#include "ui/pages/auth/page_driver.h"

using namespace testing_kit;
using namespace Qt::StringLiterals;
using kit::Json;

namespace {

// The program keeps these pages closed; here a router without its rules opens them.
class PlanPages : public testing::Test {
 protected:
  PlanPages() {
    await(container.holder(providers::authNotifierProvider)->login(u"admin"_s, u"palvora1"_s));
  }
  void open(const QString& location) { router->go(location); }
  bool arrivesAt(const QString& location) {
    return waitUntil([&] { return router->location() == location; });
  }
  static bool goesAway(const PageDriver& page, const QString& text) {
    return waitUntil([&] { return !page.find(text); });
  }
  // Once it can be pressed.
  static void press(PageDriver& page, const QString& text) {
    ASSERT_TRUE(waitUntil([&] {
      const auto* button = page.find(text);
      return button && button->isEnabled();
    })) << text.toStdString();
    page.click(text);
  }
  void answerOnce(const QString& path, int status, const Json& body) {
    service.post(u"/faults"_s, {{"path", path}, {"status", status}, {"body", body}});
  }
  // The body of the newest call.
  Json lastSent(const QString& path) {
    Json last;
    const auto all = service.get(u"/requests"_s);
    for (const auto& call : all.at("requests"))
      if (kit::textMember(call, "path") == path && call.contains("body")) last = call.at("body");
    return last;
  }
  // What the buyer does on the payment page.
  void settle(const QString& result) {
    QNetworkAccessManager network;
    const std::unique_ptr<QNetworkReply> reply(
        network.get(QNetworkRequest(QUrl(opened.last() + u"?result="_s + result))));
    ASSERT_TRUE(waitUntil([&] { return reply->isFinished(); }));
    ASSERT_EQ(reply->error(), QNetworkReply::NoError);
  }

  Standin service;
  std::shared_ptr<router::Router> router = std::make_shared<router::Router>();
  QStringList opened;
  bool hasBrowser = true;
  kit::Container container{
      {kit::overrideWith(services::storageServiceProvider,
                         [](kit::Ref) { return services::StorageService::inMemory(); }),
       kit::overrideWith(providers::appRouterProvider, [this](kit::Ref) { return router; }),
       kit::overrideWith(providers::openAddressProvider,
                         [this](kit::Ref) -> providers::OpenAddress {
                           return [this](const QString& address) {
                             opened += address;
                             return hasBrowser;
                           };
                         })}};
};

TEST_F(PlanPages, ThePlanInUseAndThePricesLeadToAPurchase) {
  answerOnce(u"/plans"_s, 500, Json::object());
  open(u"/plan-subscription"_s);
  PageDriver page(container, {1280, 1400});
  ASSERT_TRUE(page.shows(u"Couldn't load your plan"_s));
  page.click(u"Retry"_s);
  ASSERT_TRUE(page.shows(u"Why upgrade to Business?"_s));
  EXPECT_TRUE(page.find(u"Host up to 300 participants"_s));
  EXPECT_FALSE(page.find(u"Unlimited seamless meeting"_s)) << "the present plan has that too";

  page.click(u"Pricing"_s);
  ASSERT_TRUE(page.shows(u"Compare features"_s));
  EXPECT_TRUE(page.find(u"BDT 1,200"_s));
  EXPECT_TRUE(page.find(u"Save 17%"_s));
  page.click(u"Annual"_s);
  EXPECT_TRUE(page.shows(u"BDT 12,000"_s));
  page.click(u"Upgrade"_s);
  EXPECT_TRUE(arrivesAt(u"/plan-subscription/purchase?plan=business&cycle=ANNUAL"_s));
}

TEST_F(PlanPages, APlanThatIsKnownByItsCodeHasItsName) {
  answerOnce(u"/plans/me"_s, 200, {{"packageCode", "business"}});
  open(u"/plan-subscription"_s);
  PageDriver page(container, {1280, 1000});
  EXPECT_TRUE(page.shows(u"Business"_s));
}

TEST_F(PlanPages, APlanIsBoughtAndPaid) {
  EXPECT_EQ(await(kit::future(container, providers::planLimitsProvider)).limits.at(2).second, 100);
  open(u"/plan-subscription/purchase?plan=business&cycle=MONTHLY&seats=5"_s);
  PageDriver page(container, {1280, 1000});
  ASSERT_TRUE(page.shows(
      u"More hosts are already in use. Remove hosts or pending invitations first, or buy more."_s));
  page.click(u"Proceed to Checkout"_s);
  for (int i = 0; i < 4; ++i) page.click(u"More hosts"_s);
  EXPECT_TRUE(page.shows(u"BDT 10,800"_s)) << "9 hosts";
  press(page, u"Proceed to Checkout"_s);

  ASSERT_TRUE(page.shows(u"Billing email"_s));
  ASSERT_TRUE(page.shows(u"billing@example.com"_s));
  page.click(u"Continue"_s);
  ASSERT_TRUE(page.shows(u"Required"_s)) << "the telephone number";
  page.type(u"12"_s);
  page.click(u"Continue"_s);
  ASSERT_TRUE(page.shows(u"Enter a valid phone number"_s));
  page.type(u"345678"_s);
  page.click(u"Continue"_s);

  ASSERT_TRUE(page.shows(u"Plan Summary"_s));
  EXPECT_TRUE(page.shows(u"Upgrade"_s));
  hasBrowser = false;
  press(page, u"Continue to Payment"_s);
  ASSERT_TRUE(page.shows(u"The payment gateway couldn’t be reached. Try again in a moment."_s));
  const auto first = opened.last().section(u'/', -1);
  hasBrowser = true;
  press(page, u"Continue to Payment"_s);
  page.press(Qt::Key_Return);
  ASSERT_TRUE(page.shows(u"Confirming your payment…"_s));
  EXPECT_EQ(service.callsTo(u"/admin/billing/checkout"_s), 2) << "a second press buys nothing";
  EXPECT_EQ(lastSent(u"/admin/billing/checkout"_s).at("replacesOrderRef").get<QString>(), first);
  EXPECT_TRUE(opened.last().startsWith(service.address("web") + u"/pay/"_s));

  // The payment page was closed by mistake: the way back leads to a new one.
  for (int i = 0; i < 30 && page.focusedText() != u"View my plan"_s; ++i) page.press(Qt::Key_Tab);
  QTest::keyClick(&page.window(), Qt::Key_Tab, Qt::ShiftModifier);
  ASSERT_EQ(page.focusedText(), u"Back"_s);
  page.press(Qt::Key_Return);
  press(page, u"Continue to Payment"_s);
  ASSERT_TRUE(waitUntil([&] { return opened.size() == 3; }));
  settle(u"PAID"_s);
  ASSERT_TRUE(page.shows(u"Payment confirmed"_s));
  EXPECT_TRUE(waitUntil([&] {
    const auto limits = container.read(providers::planLimitsProvider).data();
    return limits && limits->limits.at(2).second == 300;
  })) << "the new plan counts at once";
  page.click(u"View my plan"_s);
  EXPECT_TRUE(page.shows(u"Business"_s));
}

TEST_F(PlanPages, AFailedPaymentLeadsBackToItsPurchase) {
  answerOnce(u"/admin/billing/orders/A%2F1"_s, 200,
             {{"order",
               {{"orderRef", "A/1"},
                {"status", "FAILED"},
                {"packageCode", "team"},
                {"seats", 12},
                {"cycle", "ANNUAL"},
                {"totalCents", 1234550}}}});
  open(u"/plan-subscription/result?order=A%2F1"_s);
  PageDriver page(container, {420, 800});
  ASSERT_TRUE(page.shows(u"Payment not completed"_s));
  EXPECT_TRUE(page.find(u"Reference: A/1 · BDT 12,345.50"_s));
  page.click(u"Try again"_s);
  EXPECT_TRUE(
      arrivesAt(u"/plan-subscription/purchase?plan=team&cycle=ANNUAL&seats=12&replaces=A%2F1"_s));
  EXPECT_TRUE(page.shows(u"Purchase Plan - Team"_s));

  open(u"/plan-subscription/purchase?plan=gone"_s);
  EXPECT_TRUE(page.shows(u"This plan can’t be bought online."_s));
}

TEST_F(PlanPages, ChangesForTheNextPeriodCanBeTakenBack) {
  open(u"/plan-subscription/manage"_s);
  PageDriver page(container, {1280, 800});
  page.click(u"Remove / Reduce"_s);
  ASSERT_TRUE(page.shows(u"Reduce licensed hosts"_s));
  ASSERT_TRUE(waitUntil([&] { return page.focusedText() == u"9"_s; }));
  page.type(u"2"_s);
  page.click(u"Reduce from next cycle"_s);
  ASSERT_TRUE(page.shows(
      u"More hosts are already in use. Remove hosts or pending invitations first, or buy more."_s));
  page.click(u"More hosts"_s);
  for (int i = 0; i < 5; ++i) page.click(u"More hosts"_s);
  page.click(u"Reduce from next cycle"_s);
  ASSERT_TRUE(goesAway(page, u"Reduce licensed hosts"_s));
  EXPECT_EQ(lastSent(u"/admin/billing/subscription/seats/schedule"_s).at("seats"), 8);
  page.click(u"Withdraw"_s);
  EXPECT_TRUE(goesAway(page, u"Withdraw"_s));

  page.click(u"Unsubscribe"_s);
  ASSERT_TRUE(page.shows(u"Unsubscribe from Team?"_s));
  ASSERT_TRUE(waitUntil([&] { return page.focusedText() == u"Keep plan"_s; }));
  page.press(Qt::Key_Tab);
  page.press(Qt::Key_Return);
  ASSERT_TRUE(page.shows(u"Resume subscription"_s));
  ASSERT_TRUE(goesAway(page, u"Unsubscribe from Team?"_s));
  // Somebody else was faster.
  answerOnce(u"/admin/billing/subscription/resume"_s, 409, {{"code", "nothing_scheduled"}});
  press(page, u"Resume subscription"_s);
  EXPECT_TRUE(page.shows(u"That change is no longer scheduled."_s));
  press(page, u"Resume subscription"_s);
  EXPECT_TRUE(goesAway(page, u"Resume subscription"_s));
}

TEST_F(PlanPages, WithoutAPaidPlanThereIsNothingToManage) {
  answerOnce(u"/admin/billing/subscription"_s, 200, {{"packageCode", "free"}});
  open(u"/plan-subscription/manage"_s);
  PageDriver page(container, {420, 800});
  EXPECT_TRUE(page.shows(u"Only a running paid plan can be changed for its next billing cycle."_s));
  EXPECT_FALSE(page.find(u"Unsubscribe"_s));
}

}  // namespace
