#include "payment_model.h"

#include "plan_texts.h"
#include "providers/account/account_service.h"

using namespace std::chrono_literals;
using namespace testing_kit;
using namespace Qt::StringLiterals;
using account_test::Json;
using fake_service::FakeSender;

namespace {

class Payment : public account_test::Account {
 protected:
  core::HttpResponse answerTo(const core::HttpRequest& call) override {
    if (!call.path.contains(u"/orders/")) return Account::answerTo(call);
    if (status == 200)
      return FakeSender::json(
          200, {{"order", {{"orderRef", "A"}, {"packageCode", "team"}, {"status", state}}}});
    return FakeSender::json(status, Json::object());
  }
  int asked() const { return service->count(u"/admin/billing/orders/A"_s); }
  void open(ui::PaymentModel& model) {
    start();
    signIn(u"ana"_s);
    model.setProperty("order", u"A"_s);
    model.startWith(container);
  }

  int status = 200;
  std::string state = "PENDING";
};

TEST_F(Payment, IsAskedForUntilItIsSettled) {
  const struct {
    const char* state;
    QString title;
    bool settled, repeatable;
  } cases[] = {
      {"PENDING", u"Confirming your payment…"_s, false, false},
      {"SOMETHING_NEW", u"Confirming your payment…"_s, false, false},
      {"PAID", u"Payment confirmed"_s, true, false},
      {"REVIEW", u"We’re verifying your payment"_s, true, false},
      {"REJECTED", u"Payment not completed"_s, true, false},
      {"EXPIRED", u"Payment not completed"_s, true, true},
  };
  for (const auto& [now, title, settled, repeatable] : cases) {
    state = now;
    ui::PaymentModel model;
    open(model);
    EXPECT_TRUE(waitUntil([&] { return !model.reference().isEmpty(); })) << now;
    EXPECT_EQ(model.title(), title);
    EXPECT_EQ(model.waiting(), !settled) << now;
    EXPECT_EQ(model.repeatable(), repeatable) << now;
    const int before = asked();
    clock->advance(3s);
    deliverEvents();
    EXPECT_EQ(asked() - before, settled ? 0 : 1) << now;
  }
}

TEST_F(Payment, OutlivesFailuresAndSaysWhenItTakesLong) {
  status = 500;
  ui::PaymentModel model;
  open(model);
  EXPECT_TRUE(waitUntil([&] { return asked() > 0; }));
  for (int i = 0; i < 40; ++i) {
    EXPECT_EQ(model.title(), u"Confirming your payment…"_s) << i;
    clock->advance(3s);
    deliverEvents();
  }
  EXPECT_EQ(model.title(), u"Still waiting for SSLCommerz"_s);
  status = 200;
  state = "PAID";
  clock->advance(3s);
  EXPECT_TRUE(waitUntil([&] { return model.title() == u"Payment confirmed"_s; }));
  EXPECT_TRUE(model.text().startsWith(u"team for 0 hosts")) << "no plan of this name is known";

  status = 404;
  ui::PaymentModel unknown;
  open(unknown);
  EXPECT_TRUE(waitUntil([&] { return unknown.title() == u"We couldn’t find this payment."_s; }));
  EXPECT_EQ(unknown.reference(), QString());
}

TEST(PlanTexts, WriteMoneyAndSavings) {
  const std::pair<std::int64_t, QString> amounts[] = {{0, u"BDT 0"_s},
                                                      {99, u"BDT 0.99"_s},
                                                      {100'000, u"BDT 1,000"_s},
                                                      {-123, u"BDT -1.23"_s},
                                                      {123'456'705, u"BDT 1,234,567.05"_s},
                                                      {99'900, u"BDT 999"_s}};
  for (const auto& [cents, text] : amounts) EXPECT_EQ(ui::moneyText(cents, u"BDT"_s), text);

  const auto saving = [](std::optional<std::int64_t> month, std::optional<std::int64_t> year) {
    return ui::annualSaving({.priceCents = month, .priceCentsAnnual = year});
  };
  EXPECT_EQ(saving(1000, 9600), 20);
  EXPECT_EQ(saving(1000, 13'000), 0);
  EXPECT_EQ(saving(0, 0), 0);
  EXPECT_EQ(saving({}, 100), 0);
}

}  // namespace
