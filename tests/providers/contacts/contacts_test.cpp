#include "providers/contacts/contacts.h"

#include "fake_service/fake_sender.h"
#include "providers/account/auth_notifier.h"
#include "testing/testing.h"

using namespace providers;
using namespace testing_kit;
using namespace Qt::StringLiterals;
using fake_service::FakeSender;
using kit::Json;

namespace {

Json person(int id, const char* name) {
  return {{"id", id}, {"contactName", name}, {"contactEmail", std::string(name) + "@example.org"}};
}

const kit::Cell<QString> signedInProvider{"signedIn", u"7"_s};

class Contacts : public testing::Test {
 protected:
  // The service has an address book and answers as it does.
  Contacts() {
    service->answer = [this](const core::HttpRequest& call) {
      if (call.method == "POST" && losesAnswer) {
        book.push_back(person(9, "bea"));
        return FakeSender::json(503, Json::object());
      }
      if (refuses) return FakeSender::json(400, {{"message", "Not this one"}});
      if (call.method == "GET") return FakeSender::json(200, {{"contacts", book}});
      if (call.method == "DELETE") return FakeSender::json(200, Json::object());
      return FakeSender::json(200, {{"contact", person(9, "bea")}});
    };
  }

  ContactsState state() const { return container.read(contactsNotifierProvider); }
  std::shared_ptr<ContactsNotifier> holder() { return container.holder(contactsNotifierProvider); }
  QString names() const {
    QStringList names;
    for (const auto& contact : state().data().value_or(QList<data::ContactModel>()))
      names += contact.contactName;
    return names.join(u' ');
  }
  bool settles() {
    return waitUntil([&] { return !state().isLoading(); });
  }

  bool refuses = false;
  bool losesAnswer = false;
  Json book = Json::array({person(1, "Zoe"), person(2, "Ann")});
  std::shared_ptr<FakeSender> service = std::make_shared<FakeSender>();
  kit::Container container{[this] {
    auto overrides = FakeSender::overrides(service);
    overrides.push_back(kit::overrideWith(
        accountIdProvider, [](kit::Ref ref) { return ref.watch(signedInProvider); }));
    return overrides;
  }()};
};

TEST_F(Contacts, KeepTheServicesOrderUntilOneIsChanged) {
  EXPECT_TRUE(state().isLoading() && !state().hasData());
  ASSERT_TRUE(settles());
  EXPECT_EQ(names(), u"Zoe Ann"_s);
  EXPECT_EQ(await(holder()->addContact(u"bea@example.org"_s, u"bea"_s)).id, 9);
  EXPECT_EQ(names(), u"Ann bea Zoe"_s);
  EXPECT_EQ(service->calls.last().path, u"/users/me/contacts"_s);
  await(holder()->updateContact(1, u"bea@example.org"_s, u"bea"_s));
  await(holder()->deleteContact(2));
  EXPECT_FALSE(names().contains(u"Zoe"_s) || names().contains(u"Ann"_s));
}

TEST_F(Contacts, ARefusalSaysWhyAndChangesNothing) {
  ASSERT_TRUE(settles());
  refuses = true;
  try {
    await(holder()->addContact(u"a@b.org"_s, u"a"_s));
    FAIL();
  } catch (...) {
    EXPECT_EQ(kit::currentErrorText(), u"Not this one"_s);
  }
  EXPECT_THROW(await(holder()->deleteContact(1)), std::exception);
  container.invalidate(contactsNotifierProvider);
  ASSERT_TRUE(settles());
  EXPECT_TRUE(state().hasError());
  EXPECT_EQ(names(), u"Zoe Ann"_s);
}

TEST_F(Contacts, OneWhoWasAddedIsThereAlsoWhenTheAnswerWasLost) {
  ASSERT_TRUE(settles());
  losesAnswer = true;
  EXPECT_EQ(await(holder()->addContact(u"Bea@example.org"_s, u"bea"_s)).id, 9);
  EXPECT_EQ(names(), u"Zoe Ann bea"_s);
  // Whom one has already is none who was added.
  losesAnswer = false;
  refuses = true;
  EXPECT_THROW(await(holder()->addContact(u"bea@example.org"_s, u"bea"_s)), std::exception);
}

// A list that is on its way may have been written before the new one came.
TEST_F(Contacts, OneAddedWhileTheListLoadsIsNotLost) {
  kit::Completer<> answering;
  service->gate = answering;
  ASSERT_TRUE(state().isLoading());
  ASSERT_TRUE(waitUntil([&] { return service->calls.size() == 1; }));
  service->gate.reset();
  await(holder()->addContact(u"bea@example.org"_s, u"bea"_s));
  book.push_back(person(9, "bea"));
  answering.complete();
  ASSERT_TRUE(settles());
  EXPECT_EQ(names(), u"Zoe Ann bea"_s);
  EXPECT_EQ(service->calls.size(), 3);
}

TEST_F(Contacts, BelongToWhoIsSignedIn) {
  ASSERT_TRUE(settles());
  container.set(signedInProvider, QString());
  EXPECT_EQ(names(), QString());
  EXPECT_FALSE(state().isLoading());
  book = Json::array({person(5, "Kim")});
  container.set(signedInProvider, u"8"_s);
  EXPECT_FALSE(state().hasData());
  ASSERT_TRUE(settles());
  EXPECT_EQ(names(), u"Kim"_s);
}

}  // namespace
