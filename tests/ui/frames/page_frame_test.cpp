#include "core/errors/api_exception.h"
#include "providers/account/account_service.h"
#include "providers/app/app_router.h"
#include "ui/example/people_model.h"
#include "ui/pages/auth/page_driver.h"

using namespace testing_kit;
using namespace Qt::StringLiterals;

namespace {

using People = QList<ui::Person>;

kit::Task<People> found(People people) { co_return people; }
kit::Task<> add(ui::Person person, People& people, kit::Completer<> answer) {
  co_await answer;
  people += person;
}

TEST(PageFrame, SaysWhyThereIsNothingAndKeepsWhatThereWas) {
  std::optional<kit::Completer<People>> load;
  const auto service = std::make_shared<fake_service::FakeSender>();
  auto overrides = fake_service::FakeSender::overrides(service);
  overrides.push_back(kit::overrideWith(ui::peopleProvider, [&](kit::Ref) -> kit::Task<People> {
    const auto mine = load.emplace();
    co_return co_await mine;
  }));
  kit::Container container(overrides);
  PageDriver page(container, {1000, 700}, u"FramesTest/PeopleWindow"_s);
  EXPECT_TRUE(page.shows(u"Loading…"_s));

  load->fail(std::runtime_error("no line"));
  EXPECT_TRUE(page.shows(u"no line"_s));
  page.click(u"Retry"_s);
  EXPECT_TRUE(page.shows(u"Loading…"_s));
  load->complete(People());
  EXPECT_TRUE(page.shows(u"No contacts yet"_s));

  container.invalidate(ui::peopleProvider);
  load->complete(People{{u"1"_s, u"Ada King"_s, u"ada@example.org"_s}});
  EXPECT_TRUE(page.shows(u"Ada King"_s));
  container.invalidate(ui::peopleProvider);
  load->fail(std::runtime_error("no line"));
  deliverEvents();
  EXPECT_TRUE(page.find(u"Ada King"_s));
}

TEST(PageFrame, HasAFormThatSendsOnceAndShowsRefusalsWhereTheyBelong) {
  People people;
  QList<kit::Completer<>> sent;
  const auto service = std::make_shared<fake_service::FakeSender>();
  auto overrides = fake_service::FakeSender::overrides(service);
  overrides.push_back(kit::overrideWith(
      ui::peopleProvider, [&](kit::Ref) -> kit::Task<People> { return found(people); }));
  overrides.push_back(kit::overrideWith(ui::addPersonProvider, [&](kit::Ref) {
    return [&](const ui::Person& person) { return add(person, people, sent.emplaceBack()); };
  }));
  kit::Container container(overrides);
  PageDriver page(container, {1000, 700}, u"FramesTest/PeopleWindow"_s);

  page.click(u"Add contact"_s);
  ASSERT_TRUE(page.shows(u"Name *"_s));
  page.press(Qt::Key_Return);
  page.press(Qt::Key_Return);
  EXPECT_TRUE(page.shows(u"Please enter a name"_s));
  EXPECT_TRUE(sent.isEmpty());
  page.type(u"Ada"_s);
  page.press(Qt::Key_Return);
  page.type(u"ada"_s);
  page.press(Qt::Key_Return);
  page.press(Qt::Key_Return);
  ASSERT_EQ(sent.size(), 1);
  sent[0].fail(core::ApiException(u"taken"_s, 422, kit::Json{{"errors", {{"email", "taken"}}}}));
  EXPECT_TRUE(page.shows(u"taken"_s));
  page.type(u"x"_s);
  EXPECT_TRUE(testing_kit::waitUntil([&] { return !page.find(u"taken"_s); }));
  page.press(Qt::Key_Return);
  ASSERT_EQ(sent.size(), 2);
  sent[1].complete();
  page.press(Qt::Key_Return);
  EXPECT_EQ(sent.size(), 2);
  EXPECT_TRUE(page.shows(u"adax"_s));
}

TEST(PageFrame, EscapeAndBackLeadAway) {
  const auto service = std::make_shared<fake_service::FakeSender>();
  kit::Container container(fake_service::FakeSender::overrides(service));
  const auto router = container.read(providers::appRouterProvider);
  router->go(u"/download"_s);
  PageDriver page(container, {1000, 700}, u"FramesTest/PeopleWindow"_s);
  router->push(u"/forgot-password"_s).detach();
  ASSERT_TRUE(page.shows(u"Contacts"_s));
  page.press(Qt::Key_Escape);
  EXPECT_EQ(router->location(), u"/download"_s);
}

}  // namespace
