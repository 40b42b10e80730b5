// People are found, typed, pasted and ticked.
#include <QClipboard>

#include "fake_service/fake_sender.h"
#include "providers/account/auth_notifier.h"
#include "providers/contacts/contacts.h"
#include "ui/invite/account_invitation_model.h"
#include "ui/invite/contact_picker.h"
#include "ui/invite/contact_picker_model.h"
#include "ui/invite/invite_model.h"
#include "ui/pages/auth/page_driver.h"

using namespace Qt::StringLiterals;
using fake_service::FakeSender;
using kit::Json;
using testing_kit::waitUntil;

namespace ui {
namespace {

class Inviting : public testing::Test {
 protected:
  Inviting() {
    service->answer = [this](const core::HttpRequest& call) {
      if (call.method == "GET") return FakeSender::json(200, {{"contacts", book}});
      if (refuses) return FakeSender::json(409, {{"message", "no"}});
      const auto added = person(99, "new@example.org", "new@example.org");
      return FakeSender::json(200, {{"contact", added}});
    };
    l10n::Localization::instance().setChosenLanguage(u"en"_s);
  }

  static Json person(int id, const char* name, const char* email) {
    return {{"id", id}, {"contactName", name}, {"contactEmail", email}, {"registered", id < 3}};
  }
  void loadContacts() {
    ASSERT_TRUE(
        waitUntil([&] { return container.read(providers::contactsNotifierProvider).hasData(); }));
  }
  static QString addresses(const QList<Invitee>& people) {
    QStringList all;
    for (const auto& one : people) all += one.email;
    return all.join(u' ');
  }

  bool refuses = false;
  // To the last one nothing can be sent.
  Json book =
      Json::array({person(1, "Ana Diaz", "Ana@example.org"), person(2, "Bo Li", "bo@example.org"),
                   person(3, "Joana Reis", "joana@example.org"), person(4, "Jona Lang", "")});
  std::shared_ptr<FakeSender> service = std::make_shared<FakeSender>();
  kit::Container container{[this] {
    auto overrides = FakeSender::overrides(service);
    overrides.push_back(
        kit::overrideWith(providers::accountIdProvider, [](kit::Ref) { return u"7"_s; }));
    return overrides;
  }()};
};

TEST_F(Inviting, TakesWhoIsMeant) {
  loadContacts();
  struct Case {
    const char* what;
    QString typed, invited, left;
    bool wrong = false;
  };
  const Case cases[] = {
      {"a part of one name", u"diaz"_s, u"Ana@example.org"_s, {}},
      {"a part of two names", u"ana"_s, {}, u"ana"_s, true},
      {"a part of nobody's", u"zed"_s, {}, u"zed"_s, true},
      {"an address", u" new@x.org "_s, u"new@x.org"_s, {}},
      {"a contact's address", u"ANA@example.org"_s, u"Ana@example.org"_s, {}},
      {"an address within a contact's", u"a@example.org"_s, u"a@example.org"_s, {}},
      {"nothing", u"  "_s, {}, u"  "_s},
  };
  for (const auto& [what, typed, invited, left, wrong] : cases) {
    SCOPED_TRACE(what);
    InviteModel model;
    model.startWith(container);
    model.setSearch(typed);
    model.setText(typed);
    model.submit();
    EXPECT_EQ(addresses(model.invitees()), invited);
    EXPECT_EQ(model.text(), left);
    EXPECT_EQ(!model.error().isEmpty(), wrong);
  }
}

TEST_F(Inviting, TakesOverWhatIsPasted) {
  const struct {
    QString pasted, invited, left;
    bool wrong = false;
  } cases[] = {{u"a@x.org, b@x.org;"_s, u"a@x.org b@x.org"_s, {}},
               {u"a@x.org, b@x.org"_s, u"a@x.org"_s, u"b@x.org"_s},
               {u"a@x.org;A@X.org, old@x.org,OLD@x.org,"_s, u"a@x.org"_s, {}},
               {u"Anna <anna@x.org>; \"Li, Bo\" <bo@x.org>\nReis, Jo <jo@x.org>,"_s,
                u"anna@x.org bo@x.org jo@x.org"_s,
                {}},
               // Nobody is dropped without a word.
               {u"nobody, ; a@x.org ,  Jo"_s, u"a@x.org"_s, u"nobody, Jo"_s, true},
               {u"Bo; Anna <a@x.org>;"_s, u"a@x.org"_s, u"Bo, "_s, true},
               {u"Bo, a@x.org, Jo <jo@x.org>;"_s, u"a@x.org jo@x.org"_s, u"Bo, "_s, true},
               {u"anna@x, "_s, {}, u"anna@x, "_s, true}};
  for (const auto& [pasted, invited, left, wrong] : cases) {
    InviteModel model;
    model.startWith(container);
    model.setInvitees({Invitee::typed(u"old@x.org"_s)});
    model.setText(pasted);
    EXPECT_EQ(addresses(model.invitees()), (u"old@x.org "_s + invited).trimmed());
    EXPECT_EQ(model.text(), left);
    EXPECT_EQ(!model.error().isEmpty(), wrong);
  }
}

TEST_F(Inviting, OffersWhoIsNotInvitedYet) {
  loadContacts();
  InviteModel model;
  model.startWith(container);
  const auto offered = [&] {
    QStringList titles;
    for (int row = 0; row < model.offers()->rowCount(); ++row)
      titles += model.offers()->index(row, 0).data(Qt::UserRole).toString();
    return titles.join(u'|');
  };
  EXPECT_EQ(offered(), u"Ana Diaz|Bo Li|Joana Reis"_s);
  model.take(1);
  EXPECT_EQ(offered(), u"Ana Diaz|Joana Reis"_s);
  model.setSearch(u"ana@example.org"_s);
  EXPECT_EQ(offered(), u"Ana Diaz|Joana Reis"_s) << "nobody is offered twice";
  model.setSearch(u"na@example.org"_s);
  EXPECT_EQ(offered(), u"na@example.org|Ana Diaz|Joana Reis"_s);
  model.remove(u"bo@example.org"_s);
  model.setSearch({});
  EXPECT_EQ(offered(), u"Ana Diaz|Bo Li|Joana Reis"_s);
}

// It may write another word than the one it shows meanwhile, and begin the next one with it.
TEST_F(Inviting, OffersWhomOneSeesWhileAWordIsPutTogether) {
  loadContacts();
  PageDriver page(container, {600, 500}, u"InviteTest/InviteForm"_s);
  page.press(Qt::Key_Tab);
  page.compose(u"zoo"_s, {});
  page.compose(u"ana"_s, u"Jo"_s);
  EXPECT_EQ(page.focusedText(), u"Jo"_s);
  EXPECT_TRUE(waitUntil([&] { return page.find(u"Joana Reis"_s) && !page.find(u"Ana Diaz"_s); }));
  page.compose(u"´"_s, u"an"_s);
  testing_kit::deliverEvents();
  EXPECT_TRUE(page.find(u"Joana Reis"_s)) << "a dead key";
}

TEST_F(Inviting, WorksWithTheKeyboard) {
  loadContacts();
  PageDriver page(container, {600, 500}, u"InviteTest/InviteForm"_s);
  page.press(Qt::Key_Tab);
  ASSERT_TRUE(page.shows(u"Joana Reis"_s));
  page.type(u"ana"_s);
  ASSERT_TRUE(waitUntil([&] { return !page.find(u"Bo Li"_s); }));
  page.press(Qt::Key_Down);
  page.press(Qt::Key_Down);
  page.press(Qt::Key_Return);
  auto* people = page.window().findChild<InviteModel*>(u"people"_s);
  EXPECT_EQ(addresses(people->invitees()), u"joana@example.org"_s);
  EXPECT_EQ(page.focusedText(), QString()) << "ready for the next one";
  ASSERT_TRUE(page.shows(u"Ana Diaz"_s));
  for (const auto key : {Qt::Key_Escape, Qt::Key_Down, Qt::Key_Escape}) {
    page.press(key);
    EXPECT_TRUE(waitUntil([&] { return !page.find(u"Ana Diaz"_s) == (key == Qt::Key_Escape); }));
  }
  page.type(u"li"_s);
  ASSERT_TRUE(page.shows(u"Bo Li"_s));
  page.press(Qt::Key_Escape);
  ASSERT_TRUE(waitUntil([&] { return !page.find(u"Bo Li"_s); }));
  page.press(Qt::Key_Return);
  EXPECT_EQ(addresses(people->invitees()), u"joana@example.org"_s) << "nobody else was seen";
  for (int i = 0; i < 2; ++i) page.press(Qt::Key_Backspace);
  page.type(u"a@x.org,b@x"_s);
  EXPECT_EQ(page.focusedText(), u"b@x"_s);
  page.press(Qt::Key_Return);
  EXPECT_TRUE(page.shows(u"Please enter a valid email address"_s));
  EXPECT_EQ(addresses(people->invitees()), u"joana@example.org a@x.org"_s);

  QTest::keyClick(&page.window(), Qt::Key_A, Qt::ControlModifier);
  page.press(Qt::Key_Backspace);
  page.press(Qt::Key_Down);
  QGuiApplication::clipboard()->setText(u"c@x.org,"_s);
  QTest::keyClick(&page.window(), Qt::Key_V, Qt::ControlModifier);
  page.press(Qt::Key_Return);
  EXPECT_EQ(addresses(people->invitees()), u"joana@example.org a@x.org c@x.org"_s)
      << "nobody is chosen any more";
}

TEST_F(Inviting, OffersNeverHideWhatIsTyped) {
  loadContacts();
  PageDriver page(container, {600, 500}, u"InviteTest/InviteForm"_s);
  for (const bool atBottom : {false, true}) {
    SCOPED_TRACE(atBottom);
    page.window().setProperty("atBottom", atBottom);
    page.press(Qt::Key_Tab);
    ASSERT_TRUE(page.shows(u"Joana Reis"_s));
    testing_kit::deliverEvents();
    const auto isBelow = [&](const QString& offer) {
      return page.find(offer)->mapToItem(page.window().activeFocusItem(), QPointF()).y() > 0;
    };
    EXPECT_EQ(isBelow(u"Ana Diaz"_s), isBelow(u"Joana Reis"_s)) << "the list lies over the field";
    page.press(Qt::Key_Tab);
    ASSERT_TRUE(waitUntil([&] { return !page.find(u"Joana Reis"_s); }));
  }
  page.press(Qt::Key_Backtab);
  ASSERT_TRUE(page.shows(u"Joana Reis"_s));
  auto* const form = page.window().findChild<QQuickItem*>(u"page"_s);
  form->setProperty("contentY", 600);
  EXPECT_TRUE(waitUntil([&] { return !page.find(u"Joana Reis"_s); })) << "they go with the field";
  form->setProperty("contentY", 0);
  page.type(u"li"_s);
  ASSERT_TRUE(page.shows(u"Bo Li"_s));
  page.click(u"Save"_s);
  EXPECT_EQ(addresses(page.window().findChild<InviteModel*>(u"people"_s)->invitees()), QString())
      << "they lie over the button";
}

TEST_F(Inviting, ThePickerAnswersInTheOrderOfChoosing) {
  loadContacts();
  PageDriver page(container, {600, 700}, u"InviteTest/InviteForm"_s);
  std::optional<QList<Invitee>> answer;
  bool answered = false;
  const auto open = [&]() -> kit::Task<> {
    answered = false;
    answer = co_await showContactPickerSheet();
    answered = true;
  };
  open().detach();
  page.click(u"Joana Reis"_s);
  page.click(u"Ana Diaz"_s);
  EXPECT_TRUE(page.shows(u"2 selected"_s));
  page.click(u"Joana Reis"_s);
  page.click(u"Bo Li"_s);
  // What is still in the box counts, too.
  page.click(u"Invite by email…"_s);
  page.type(u"eva@x.org"_s);
  page.click(u"Done"_s);
  ASSERT_TRUE(waitUntil([&] { return answered; }));
  ASSERT_TRUE(answer);
  EXPECT_EQ(addresses(*answer), u"Ana@example.org bo@example.org eva@x.org"_s);

  ASSERT_TRUE(waitUntil([&] { return !page.find(u"Done"_s); }));
  open().detach();
  ASSERT_TRUE(page.shows(u"0 selected"_s));
  page.click(u"Cancel"_s);
  ASSERT_TRUE(waitUntil([&] { return answered; }));
  EXPECT_FALSE(answer);
}

TEST_F(Inviting, ThePickerRemembersThoseAfterARefusalToo) {
  loadContacts();
  ContactPickerModel model;
  model.startWith(container);
  refuses = true;
  EXPECT_TRUE(model.addAddress(u"a@x.org, b@x.org, c@x.org"_s));
  const auto isPost = [](const auto& call) { return call.method == "POST"; };
  EXPECT_TRUE(waitUntil([&] { return std::ranges::count_if(service->calls, isPost) == 3; }));
}

// An answer that was lost: what was sent is found, and taken back when it is not meant any more.
TEST_F(Inviting, AnAccountIsOfferedOnceAndToNobodyElse) {
  const struct {
    QString corrected;
    int sent, revoked;
  } cases[] = {{u"lena@x.org"_s, 1, 0}, {u"lina@x.org"_s, 2, 1}};
  for (const auto& [corrected, sent, revoked] : cases) {
    service->calls.clear();
    const auto invites = [&] { return service->count(u"/admin/users/invite"_s); };
    service->answer = [&](const core::HttpRequest& call) {
      if (call.method == "POST" && invites() == 1) throw core::HttpFailure(core::Trouble::offline);
      const Json lena{{"id", 5}, {"name", "Lena"}, {"email", "lena@x.org"}, {"status", "PENDING"}};
      return FakeSender::json(200, {{"invitations", Json::array({lena})}});
    };
    AccountInvitationModel form;
    form.startWith(container);
    form.name()->type(u"Lena"_s);
    form.email()->type(u"lena@x.org"_s);
    form.send();
    ASSERT_TRUE(waitUntil([&] { return !form.error().isEmpty(); }));
    form.email()->type(corrected);
    form.send();
    ASSERT_TRUE(waitUntil([&] { return form.done(); }));
    EXPECT_EQ(invites(), sent);
    EXPECT_EQ(service->count(u"/admin/users/invitations/5"_s), revoked);
  }
}

TEST_F(Inviting, ThePickerRemembersTypedAddresses) {
  loadContacts();
  ContactPickerModel model;
  model.startWith(container);
  const auto first = [&] { return model.rows()->index(0, 0).data(Qt::UserRole).toString(); };
  const auto posts = [&] {
    return std::ranges::count_if(service->calls,
                                 [](const auto& call) { return call.method == "POST"; });
  };
  EXPECT_FALSE(model.addAddress(u"new@"_s));
  EXPECT_TRUE(model.addAddress(u"ANA@example.org"_s));
  EXPECT_EQ(model.count(), 1);
  EXPECT_EQ(model.rows()->rowCount(), 3) << "it is a contact's";

  refuses = true;
  EXPECT_TRUE(model.addAddress(u"new@example.org"_s));
  EXPECT_TRUE(model.addAddress(u"New@example.org"_s));
  EXPECT_EQ(model.count(), 2);
  EXPECT_EQ(first(), u"new@example.org"_s);
  ASSERT_TRUE(waitUntil([&] { return posts() == 2; }));
  model.toggle(0);
  EXPECT_EQ(first(), u"Ana Diaz"_s) << "what is not ticked is gone";

  refuses = false;
  EXPECT_TRUE(model.addAddress(u"new@example.org"_s));
  ASSERT_TRUE(waitUntil([&] { return model.rows()->rowCount() == 4 && first() == u"Ana Diaz"_s; }));
  EXPECT_EQ(model.count(), 2);

  EXPECT_FALSE(model.addAddress(u"Eva <eva@x.org>; Jo"_s)) << "nobody is dropped without a word";
  EXPECT_TRUE(model.addAddress(u"Bo <BO@example.org>; Jo <joana@example.org>"_s));
  EXPECT_EQ(model.count(), 4);
}

}  // namespace
}  // namespace ui
