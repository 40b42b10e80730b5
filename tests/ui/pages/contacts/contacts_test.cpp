#include "providers/account/account_service.h"
#include "providers/app/app_router.h"
#include "ui/pages/auth/page_driver.h"

using namespace testing_kit;
using account_test::Json;
using fake_service::FakeSender;
using namespace Qt::StringLiterals;

namespace {

class ContactPages : public account_test::Account {
 protected:
  core::HttpResponse answerTo(const core::HttpRequest& call) override {
    if (!call.path.startsWith(u"/users/me/contacts")) return Account::answerTo(call);
    if (call.method == "GET")
      return FakeSender::json(200, {{"contacts", Json::array({contact(1, "Bea", "bea@example.com"),
                                                              contact(2, "Carl", "carl@example.com")})}});
    if (refused) return FakeSender::json(400, {{"message", "Not this one"}});
    if (call.method == "POST") {
      const auto& body = std::get<Json>(call.body);
      return FakeSender::json(200, {{"contact", contact(next++, body["contactName"], body["contactEmail"])}});
    }
    return FakeSender::json(200, Json::object());
  }
  static Json contact(int id, const Json& name, const Json& email) {
    return {{"id", id}, {"contactName", name}, {"contactEmail", email}};
  }
  void open() {
    start();
    signIn(u"ana"_s);
    container.read(providers::appRouterProvider)->go(u"/profile/contacts"_s);
  }

  bool refused = false;
  int next = 3;
};

TEST_F(ContactPages, SomebodyIsAddedOnceTheFieldsAreRight) {
  open();
  PageDriver page(container, {1280, 800});
  ASSERT_TRUE(page.shows(u"2 contacts"_s));
  const auto fill = [&](const QString& name, const QString& email) {
    auto* const form = page.find(u"Name *"_s);
    ASSERT_TRUE(form);
    testing_kit::clickAt(page.window(), form->mapToScene({20, form->height() + 24}).toPoint());
    QTest::keyClick(&page.window(), Qt::Key_A, Qt::ControlModifier);
    page.type(name);
    page.press(Qt::Key_Return);
    QTest::keyClick(&page.window(), Qt::Key_A, Qt::ControlModifier);
    page.type(email);
    page.press(Qt::Key_Return);
  };
  fill(u"Dora"_s, u"dora"_s);
  EXPECT_TRUE(page.shows(u"Please enter a valid email"_s));
  refused = true;
  fill(u"Dora"_s, u"dora@example.com"_s);
  EXPECT_TRUE(page.shows(u"Not this one"_s));
  refused = false;
  fill(u"Dora"_s, u"dora@example.com"_s);
  EXPECT_TRUE(page.shows(u"3 contacts"_s));
  EXPECT_TRUE(page.shows(u"Dora"_s));

  // The next one is written without a way back to the first field.
  page.type(u"Eva"_s);
  page.press(Qt::Key_Return);
  page.type(u"eva@example.com"_s);
  page.press(Qt::Key_Return);
  EXPECT_TRUE(page.shows(u"4 contacts"_s));
}

}  // namespace
