// The details as a part of another page. No page of the program has them yet.
#include <QClipboard>
#include <QGuiApplication>

#include "providers/meetings/meetings_service.h"
#include "ui/pages/auth/page_driver.h"
#include "ui/widgets/toasts.h"

using namespace testing_kit;
using namespace Qt::StringLiterals;
using fake_service::FakeSender;
using kit::Json;

namespace {

class DetailsPane : public meetings_test::Meetings {
 protected:
  void SetUp() override {
    meetings = Json::array({meeting("soon", 10), meeting("next", 90)});
    meetings[0].update({{"isPasswordProtected", true},
                        {"meetingPassword", " 1234 "},
                        {"dialInEnabled", true},
                        {"dialInPin", "111111"}});
    answers[u"/public/config"_s] = {{"dialInNumbers", {"+49 30 555 010", "+1 555 0100"}}};
  }
  core::HttpResponse answerTo(const core::HttpRequest& call) override {
    if (call.path == u"/meetings/soon/dial-in-pin/regenerate") {
      meetings[0]["dialInPin"] = "222222";
      return FakeSender::json(200, {{"meeting", meetings[0]}});
    }
    return Meetings::answerTo(call);
  }
  PageDriver& show(const QString& meetingId, QSize size = {1000, 1000}) {
    if (!router) open(u"/home"_s);
    driver.reset();
    driver = std::make_unique<PageDriver>(container, size, u"PaneWindow/PaneWindow"_s);
    driver->window().setProperty("meetingId", meetingId);
    return *driver;
  }
  void choose(const QString& entry) {
    rest();
    driver->click(u"More"_s);
    ASSERT_TRUE(driver->shows(entry));
    rest();
    driver->click(entry);
  }
  // The button that belongs to a fact.
  void pressBeside(const QString& value, const QString& button) {
    ASSERT_TRUE(driver->shows(value)) << value.toStdString();
    const auto* item = driver->find(value);
    while (item && !buttonIn(item, button)) item = item->parentItem();
    ASSERT_TRUE(item);
    driver->clickOn(*buttonIn(item, button));
  }
  static QString copied() { return QGuiApplication::clipboard()->text(); }

  std::unique_ptr<PageDriver> driver;

 private:
  static const QQuickItem* buttonIn(const QQuickItem* item, const QString& text) {
    for (const auto* child : item->childItems()) {
      if (child->isVisible() && child->property("text") == text) return child;
      if (const auto* found = buttonIn(child, text)) return found;
    }
    return nullptr;
  }
};

const QString fromLeft = u"\u200E"_s;

TEST_F(DetailsPane, AHostSeesCopiesAndRenewsWhatOthersNeed) {
  auto& pane = show(u"soon"_s);
  ASSERT_TRUE(pane.shows(u"Scheduled"_s));
  EXPECT_TRUE(pane.shows(fromLeft + u"+1 555 0100"_s));
  pressBeside(fromLeft + u"1234"_s, u"Copy"_s);
  EXPECT_EQ(copied(), u" 1234 "_s) << "the passcode is what was set, with its blanks";
  pane.click(u"Copy Link"_s);
  EXPECT_TRUE(copied().contains(u"/join/soon?pwd="_s));
  pane.click(u"More"_s);
  ASSERT_TRUE(pane.shows(u"Share Link"_s));
  rest();
  pane.press(Qt::Key_Down);
  pane.press(Qt::Key_Return);
  EXPECT_TRUE(copied().endsWith(u"Phone PIN: 111111#"_s)) << copied().toStdString();

  rest();  // until the menu has gone
  pressBeside(fromLeft + u"111111#"_s, u"New PIN"_s);
  rest();
  pane.click(u"Replace PIN"_s);
  EXPECT_TRUE(pane.shows(fromLeft + u"222222#"_s));
}

TEST_F(DetailsPane, OffersWhatTheMeetingAndItsViewerAllow) {
  struct Case {
    const char* about;
    Json change;
    QStringList shown, missing;
  };
  const QString start = u"Start Meeting"_s, join = u"Join Meeting"_s, link = u"Copy Link"_s;
  const Case cases[] = {
      {"a host", {}, {u"Scheduled"_s, start, link, u"More"_s}, {join}},
      {"a guest", {{"hostUserId", 2}}, {u"Scheduled"_s, join, link}, {start, u"Add"_s}},
      {"running", {{"meetingStatus", "STARTED"}}, {u"In Progress"_s, join}, {start, link}},
      {"too late",
       {{"scheduledStartTime", at(-90)}, {"scheduledEndTime", at(-30)}},
       {u"Expired"_s, link, u"More"_s},
       {start, join}},
      {"over", {{"meetingStatus", "ENDED"}}, {u"Ended"_s}, {start, join, link, u"More"_s}},
  };
  const Json before = meetings[1];
  for (const auto& [about, change, shown, missing] : cases) {
    meetings[1] = before;
    if (!change.is_null()) meetings[1].update(change);
    const auto& pane = show(u"next"_s);
    for (const auto& text : shown) EXPECT_TRUE(pane.shows(text)) << about << text.toStdString();
    for (const auto& text : missing) EXPECT_FALSE(pane.find(text)) << about << text.toStdString();
  }
}

TEST_F(DetailsPane, StartsEndsAndDeletesFromItsPlace) {
  auto& pane = show(u"soon"_s);
  pane.click(u"Start Meeting"_s);
  ASSERT_TRUE(waitUntil([&] { return router->location() == u"/room/soon/preview?starting=1"_s; }));
  ASSERT_TRUE(pane.shows(u"Join Meeting"_s));
  choose(u"End Meeting"_s);
  rest();
  pane.press(Qt::Key_Tab);
  pane.press(Qt::Key_Return);
  EXPECT_TRUE(pane.shows(u"Ended"_s));

  // The page around it chooses another one.
  pane.window().setProperty("meetingId", u"next"_s);
  ASSERT_TRUE(pane.shows(u"Meeting next"_s));
  EXPECT_FALSE(pane.find(u"Meeting soon"_s));
  choose(u"Delete Meeting"_s);
  rest();
  pane.click(u"Delete"_s);
  ASSERT_TRUE(waitUntil([&] { return pane.window().property("gone") == 1; }));
  EXPECT_TRUE(waitUntil([&] { return !pane.find(u"Meeting next"_s); }));
}

TEST_F(DetailsPane, WhoCouldNotBeInvitedNeedNotBeChosenAgain) {
  const QString path = u"/meetings/soon/invitations/send"_s;
  broken += path;
  show(u"soon"_s);
  const auto choose = [&] {
    driver->click(u"Add"_s);
    ASSERT_TRUE(driver->shows(u"1 selected"_s));
    EXPECT_TRUE(driver->shows(u"eva@x.org"_s));
  };
  const auto send = [&] {
    const auto before = service->count(path);
    driver->click(u"Done"_s);
    ASSERT_TRUE(waitUntil([&] { return service->count(path) > before; }));
  };
  driver->click(u"Add"_s);
  driver->click(u"Invite by email…"_s);
  driver->type(u"eva@x.org"_s);
  send();
  // The answer may find nobody here.
  show(u"next"_s);
  rest();
  driver->click(u"Add"_s);
  EXPECT_TRUE(driver->shows(u"0 selected"_s)) << "they belong to their meeting";
  show(u"soon"_s);
  choose();
  driver->press(Qt::Key_Escape);
  ASSERT_TRUE(waitUntil([&] { return !driver->find(u"1 selected"_s); })) << "nothing is lost";
  rest();
  choose();
  broken.clear();
  send();
  rest();
  driver->click(u"Add"_s);
  EXPECT_TRUE(driver->shows(u"0 selected"_s));
}

TEST_F(DetailsPane, ItsCardsStandSideBySideWhereThereIsRoom) {
  const int margins = 2 * 16;
  for (const bool roomy : {false, true}) {
    const auto& pane = show(u"soon"_s, {(roomy ? 720 : 719) + margins, 1000});
    ASSERT_TRUE(pane.shows(u"Meeting Settings"_s));
    rest();
    const auto top = [&](const QString& text) { return pane.find(text)->mapToScene({}).y(); };
    EXPECT_EQ(top(u"Meeting Settings"_s) == top(u"Meeting Details"_s), roomy);
  }
}

}  // namespace
