#include "create_meeting_model.h"

#include <QClipboard>
#include <QGuiApplication>

#include "providers/account/account_service.h"
#include "providers/account/user_settings.h"
#include "providers/app/app_router.h"
#include "providers/meetings/meeting_list.h"
#include "ui/invite/inviting.h"
#include "ui/navigation/open_page.h"
#include "ui/pages/auth/page_driver.h"
#include "ui/widgets/toasts.h"
#include "ui/widgets/unsaved.h"

using namespace testing_kit;
using account_test::Json;
using fake_service::FakeSender;
using namespace Qt::StringLiterals;

namespace {

class ScheduleForm : public account_test::Account {
 protected:
  core::HttpResponse answerTo(const core::HttpRequest& call) override {
    const auto refused = refusals.constFind(call.method + ' ' + call.path);
    if (refused != refusals.constEnd()) return *refused;
    if (call.path == u"/users/me/settings") return FakeSender::json(200, settings);
    if (call.path == u"/meetings/7/participants")
      return FakeSender::json(200, {{"participants", people}});
    if (call.path == u"/meetings" || call.path == u"/meetings/7")
      return FakeSender::json(200, {{"meeting", meeting}});
    return Account::answerTo(call);
  }
  void goHome() {
    ui::hideAppToast();
    start();
    signIn(u"ana"_s);
    router = container.read(providers::appRouterProvider);
    router->go(u"/home"_s);
  }
  void open(const QString& meetingId = {}) {
    goHome();
    router->push(u"/meetings/create"_s, meetingId).detach();
  }
  QList<Json> sent(const char* method, const QString& path) const {
    QList<Json> bodies;
    for (const auto& call : service->calls)
      if (call.method == method && call.path == path)
        bodies += std::holds_alternative<Json>(call.body) ? std::get<Json>(call.body) : Json();
    return bodies;
  }
  bool closes() {
    return waitUntil([&] { return router->location() == u"/home"_s; });
  }
  static void save(PageDriver& page) {
    QTest::keyClick(&page.window(), Qt::Key_Return, Qt::ControlModifier);
  }
  static bool tabsTo(PageDriver& page, const QString& control, bool back = false) {
    for (int i = 0; i < 60 && page.focusedText() != control; ++i)
      QTest::keyClick(&page.window(), back ? Qt::Key_Backtab : Qt::Key_Tab,
                      back ? Qt::ShiftModifier : Qt::NoModifier);
    return page.focusedText() == control;
  }
  static QString said() { return ui::Toasts::instance().message(); }

  QHash<QString, core::HttpResponse> refusals;
  Json settings = Json::object();
  Json people = Json::array();
  Json meeting = {{"id", 7},
                  {"meetingUuid", "7"},
                  {"title", "Planning"},
                  {"meetingStatus", "SCHEDULED"},
                  {"description", "Old agenda"},
                  {"hostUserId", 1},
                  {"hostUsername", "ana"},
                  {"scheduledStartTime", "2026-03-10T04:30:00"},
                  {"scheduledEndTime", "2026-03-10T05:15:00"},
                  {"hostTzOffsetMinutes", 330}};
  std::shared_ptr<router::Router> router;
};

TEST_F(ScheduleForm, IsFilledWithoutAMouse) {
  settings = {{"timeZone", "Asia/Kolkata"}, {"defaultMeetingDurationMinutes", 45}};
  clock->advance(std::chrono::hours(12));  // early in the morning there
  open();
  PageDriver page(container, {1280, 800});
  ASSERT_TRUE(page.shows(u"45 minutes"_s));
  ASSERT_TRUE(waitUntil([&] { return page.window().activeFocusItem() != nullptr; }));
  page.type(u"Review"_s);
  page.press(Qt::Key_Return);
  page.type(u"All of it"_s);
  page.press(Qt::Key_Tab);
  page.press(Qt::Key_Tab);
  page.type(u"9"_s);
  page.type(u"30"_s);
  page.press(Qt::Key_Return);
  ASSERT_TRUE(waitUntil([&] { return page.find(u"9:30 AM"_s) && !page.find(u"9:30 PM"_s); }));
  // An address that is still in its box is invited, too.
  for (int i = 0; i < 4; ++i) page.press(Qt::Key_Tab);
  page.type(u"Bea@example.org"_s);
  save(page);
  save(page);
  ASSERT_TRUE(closes());

  const auto created = sent("POST", u"/meetings"_s);
  ASSERT_EQ(created.size(), 1);
  EXPECT_EQ(created[0]["title"], "Review");
  EXPECT_EQ(created[0]["description"], "All of it");
  EXPECT_EQ(created[0]["hostTimeZone"], "Asia/Kolkata");
  EXPECT_TRUE(kit::textMember(created[0], "scheduledStartTime")->endsWith(u"T04:00:00"));
  EXPECT_EQ(sent("POST", u"/meetings/7/invitations/send"_s).value(0)["emails"],
            Json::array({"Bea@example.org"}));
  EXPECT_EQ(said(), u"Meeting scheduled successfully • Invitation sent"_s);
}

TEST_F(ScheduleForm, SavingInvitesNobodyWhoWasOnlyLookedFor) {
  const Json joanna{{"id", 3}, {"contactName", "Joanna Reed"}, {"contactEmail", "jo@example.org"}};
  refusals[u"GET /users/me/contacts"_s] =
      FakeSender::json(200, {{"contacts", Json::array({joanna})}});
  open();
  PageDriver page(container, {420, 900});
  ASSERT_TRUE(page.shows(u"Create"_s));
  page.type(u"Review"_s);
  page.click(u"Search contacts or enter an email address"_s);
  page.type(u"anna"_s);
  ASSERT_TRUE(page.shows(u"Joanna Reed"_s));
  save(page);
  EXPECT_TRUE(page.shows(u"Please enter a valid email address"_s));
  EXPECT_EQ(sent("POST", u"/meetings"_s).size(), 0);
  page.press(Qt::Key_Return);
  save(page);
  ASSERT_TRUE(closes());
  EXPECT_EQ(sent("POST", u"/meetings/7/invitations/send"_s).value(0)["emails"],
            Json::array({"jo@example.org"}));
}

TEST_F(ScheduleForm, ARefusalStandsAtItsFieldAndNothingIsLost) {
  refusals[u"POST /meetings"_s] = FakeSender::json(
      400, {{"message", "Invalid"},
            {"errors",
             {{"title", "This title is taken"}, {"scheduledStartTime", "Nobody works then"}}}});
  open();
  PageDriver page(container, {420, 900});
  page.click(u"Create"_s);
  ASSERT_TRUE(page.shows(u"Please enter a meeting title"_s));
  EXPECT_EQ(sent("POST", u"/meetings"_s).size(), 0);
  page.type(u"Review"_s);
  page.click(u"Create"_s);
  EXPECT_TRUE(page.shows(u"This title is taken"_s));
  EXPECT_TRUE(page.shows(u"Nobody works then"_s));
  EXPECT_EQ(page.focusedText(), u"Review"_s);
  refusals.clear();
  page.type(u" 2"_s);
  EXPECT_FALSE(page.find(u"This title is taken"_s));
  page.click(u"Create"_s);
  ASSERT_TRUE(closes());
  EXPECT_EQ(sent("POST", u"/meetings"_s).last()["title"], "Review 2");
}

TEST_F(ScheduleForm, TheCopiedInvitationHasThePasscodeThatWasTyped) {
  settings = {{"autoCopyInvitation", true}};
  meeting["isPasswordProtected"] = true;
  goHome();
  ui::CreateMeetingModel form;
  form.startWith(container);
  ASSERT_TRUE(waitUntil([&] { return container.read(providers::userSettingsProvider).hasData(); }));
  form.title()->type(u"Review"_s);
  form.passcode()->type(u"٢٤٦٨"_s);
  form.save();
  ASSERT_TRUE(waitUntil([&] { return form.done(); }));
  EXPECT_TRUE(QGuiApplication::clipboard()->text().endsWith(u"Password: 2468"_s));
}

// The service has acted, or not, and what it said of it was lost on the way.
TEST_F(ScheduleForm, ThereIsOneMeetingAsTheFormSaysInTheEnd) {
  using Form = ui::CreateMeetingModel;
  const auto lost = FakeSender::json(200, {{"meeting", {{"title", "Review"}}}});
  const auto refused = FakeSender::json(422, {{"message", "Not today"}});
  const auto retitle = [](Form& form) { form.title()->type(u"Review 2"_s); };
  const struct {
    const char* what;
    core::HttpResponse first;
    std::function<void(Form&)> correct;
    int sent, deleted;
    std::optional<int> secondsLater = 0;  // it was made, if the service says so
    int invited = 0;
    bool wasThere = false;
  } cases[] = {{"the same again", lost, [](Form&) {}, 1, 0},
               {"the same that was made elsewhere meanwhile", lost, [](Form&) {}, 1, 0, 60},
               {"another than was made elsewhere meanwhile", lost, retitle, 2, 0, 60},
               {"another than the one people are invited to", lost, retitle, 2, 0, 0, 1},
               {"the same without a date", lost, [](Form&) {}, 1, 0, std::nullopt},
               {"another than one without a date", lost, retitle, 2, 0, std::nullopt},
               {"the same as one without a date", lost, [](Form&) {}, 2, 0, std::nullopt, 0, true},
               {"a passcode", lost, [](Form& form) { form.passcode()->type(u"2468"_s); }, 2, 1},
               {"another title", lost, retitle, 2, 1},
               {"another day", lost, [](Form& form) { form.setDay(form.day().addDays(1)); }, 2, 1},
               {"a series", lost,
                [](Form& form) {
                  auto series = form.recurrence();
                  series.on = true;
                  form.setRecurrence(series);
                },
                2, 1},
               {"refused", refused, [](Form&) {}, 2, 0}};
  goHome();
  const auto list = container.keep(providers::meetingListNotifierProvider);
  auto made = meeting;
  const auto listMade = [&] {
    refusals[u"GET /meetings/host/my-meetings"_s] =
        FakeSender::json(200, {{"meetings", Json::array({made})}});
  };
  for (const auto& one : cases) {
    SCOPED_TRACE(one.what);
    service->calls.clear();
    refusals.clear();
    if (one.wasThere) listMade();
    await(container.holder(providers::meetingListNotifierProvider)->sync(true));
    refusals[u"POST /meetings"_s] = one.first;
    Form form;
    form.startWith(container);
    form.title()->type(u"Review"_s);
    form.save();
    ASSERT_TRUE(waitUntil([&] { return !form.error().isEmpty(); }));
    const Json request = sent("POST", u"/meetings"_s).first();
    made["title"] = "Review";
    made["scheduledStartTime"] = request["scheduledStartTime"];
    made.erase("createdAt");
    if (one.secondsLater) {
      const auto then = clock->now() + std::chrono::seconds(*one.secondsLater);
      made["createdAt"] = then.toUtc().toDateTime().toString(Qt::ISODate).toStdString();
    }
    made["invitedCount"] = one.invited;
    refusals.clear();
    listMade();
    one.correct(form);
    form.save();
    ASSERT_TRUE(waitUntil([&] { return form.done(); }));
    EXPECT_EQ(sent("POST", u"/meetings"_s).size(), one.sent);
    EXPECT_EQ(sent("DELETE", u"/meetings/7"_s).size(), one.deleted);
  }
}

TEST_F(ScheduleForm, WhatWasDoneWithoutAnAnswerIsListed) {
  goHome();
  const auto& provider = providers::meetingListNotifierProvider;
  const auto list = container.keep(provider);
  ASSERT_TRUE(waitUntil([&] { return container.read(provider).hasData(); }));
  for (const QString& id : {QString(), u"7"_s}) {
    SCOPED_TRACE(id.toStdString());
    ui::CreateMeetingModel form;
    form.setProperty("meetingId", id);
    form.startWith(container);
    ASSERT_TRUE(waitUntil([&] { return !form.loading(); }));
    const QString title = u"Review "_s + id;
    form.title()->type(title);
    refusals[id.isEmpty() ? u"POST /meetings"_s : u"PUT /meetings/7"_s] =
        FakeSender::json(504, Json::object());
    meeting["title"] = title.toStdString();
    refusals[u"GET /meetings/host/my-meetings"_s] =
        FakeSender::json(200, {{"meetings", Json::array({meeting})}});
    form.save();
    ASSERT_TRUE(waitUntil([&] { return !form.error().isEmpty(); }));
    EXPECT_TRUE(waitUntil([&] {
      const auto known = container.read(provider).data();
      return known && known->value(0).title == title;
    }));
  }
}

// Its first date is over, and it goes on.
TEST_F(ScheduleForm, ASeriesThatHasBegunCanBeMoved) {
  meeting["scheduledStartTime"] = "2026-01-01T10:00:00";
  meeting["scheduledEndTime"] = "2026-01-01T10:30:00";
  meeting["recurrenceUnit"] = "WEEK";
  goHome();
  ASSERT_TRUE(kit::Instant::parse(u"2026-01-02T10:00:00Z"_s)->isBefore(clock->now()));
  for (const bool isSeries : {true, false}) {
    meeting["isRecurringRoom"] = isSeries;
    service->calls.clear();
    auto form = std::make_unique<ui::CreateMeetingModel>();
    form->setProperty("meetingId", u"7"_s);
    form->startWith(container);
    ASSERT_TRUE(waitUntil([&] { return !form->loading(); }));
    form->setClock(form->clock() + 60);
    form->save();
    EXPECT_EQ(form->when()->error(), isSeries ? QString() : u"This time has already passed"_s);
    ASSERT_TRUE(waitUntil([&] { return !form->busy(); }));
    EXPECT_EQ(sent("PUT", u"/meetings/7"_s).size(), isSeries);
    const auto details = container.holder(providers::meetingDetailsNotifierProvider(u"7"_s));
    form.reset();
    ASSERT_TRUE(waitUntil([&] { return !details->alive(); })) << "the next one reads it anew";
  }
}

TEST_F(ScheduleForm, BeginsWithWhatIsUsualNow) {
  signIn(u"ana"_s);
  for (const int minutes : {45, 90}) {
    settings["defaultMeetingDurationMinutes"] = minutes;
    settings["defaultRequirePasscode"] = minutes == 90;
    ui::CreateMeetingModel form;
    form.startWith(container);
    EXPECT_TRUE(waitUntil([&] { return form.minutes() == minutes; }));
    EXPECT_EQ(form.passcode()->text().isEmpty(), minutes == 45);
  }
}

// On a slow line he is faster than they are.
TEST_F(ScheduleForm, SavingWaitsForHisSettings) {
  settings = {{"defaultRequirePasscode", true},
              {"defaultWaitingRoom", true},
              {"defaultMeetingDurationMinutes", 45},
              {"timeZone", "Asia/Kolkata"}};
  goHome();
  service->gated = u"/users/me/settings"_s;
  const auto saved = [&](ui::CreateMeetingModel& form) {
    service->calls.clear();
    const auto late = service->gate.emplace();
    form.startWith(container);
    form.save();
    EXPECT_FALSE(form.busy()) << "it has no title";
    form.title()->type(u"Review"_s);
    for (int i = 0; i < 2; ++i) form.save();
    EXPECT_TRUE(form.busy());
    EXPECT_TRUE(waitUntil([&] { return service->count(service->gated) == 1; }));
    EXPECT_EQ(sent("POST", u"/meetings"_s).size(), 0);
    return late;
  };
  for (const bool areThere : {false, true}) {
    refusals[u"GET /users/me/settings"_s] =
        FakeSender::json(areThere ? 200 : 500, areThere ? settings : Json::object());
    ui::CreateMeetingModel form;
    const auto late = saved(form);
    const auto seen = std::tuple(form.day(), form.clock(), form.zone(), form.minutes());
    late.complete();
    ASSERT_TRUE(waitUntil([&] { return form.done(); }));
    EXPECT_EQ(std::tuple(form.day(), form.clock(), form.zone(), form.minutes()), seen);
    ASSERT_EQ(sent("POST", u"/meetings"_s).size(), 1);
    const Json created = sent("POST", u"/meetings"_s).first();
    EXPECT_EQ(created["isPasswordProtected"], areThere);
    EXPECT_EQ(created["waitingRoomEnabled"], areThere);
  }
  await(account()->logout());
  signIn(u"ana"_s);
  ui::CreateMeetingModel form;
  const auto late = saved(form);
  await(account()->logout());
  late.complete();
  ASSERT_TRUE(waitUntil([&] { return !form.busy(); }));
  EXPECT_EQ(sent("POST", u"/meetings"_s).size(), 0);
}

TEST_F(ScheduleForm, WhatIsChangedElsewhereMeanwhileStays) {
  ui::CreateMeetingModel form;
  form.setProperty("meetingId", u"7"_s);
  form.startWith(container);
  ASSERT_TRUE(waitUntil([&] { return !form.loading(); }));
  meeting.update({{"title", "Moved"},
                  {"isPasswordProtected", true},
                  {"waitingRoomEnabled", true},
                  {"scheduledStartTime", "2026-03-11T08:00:00"},
                  {"scheduledEndTime", "2026-03-11T08:45:00"}});
  form.agenda()->type(u"To do"_s);
  form.setMinutes(60);
  refusals[u"GET /meetings/7"_s] = FakeSender::json(409, {{"message", "Not now"}});
  form.save();
  ASSERT_TRUE(waitUntil([&] { return !form.busy(); }));
  EXPECT_EQ(form.error(), u"Not now"_s);
  EXPECT_EQ(sent("PUT", u"/meetings/7"_s).size(), 0);
  refusals.clear();
  form.save();
  ASSERT_TRUE(waitUntil([&] { return !form.busy(); }));
  const Json changes = sent("PUT", u"/meetings/7"_s).last();
  EXPECT_EQ(changes["title"], "Moved");
  EXPECT_EQ(changes["isPasswordProtected"], true);
  EXPECT_EQ(changes["waitingRoomEnabled"], true);
  EXPECT_EQ(changes["scheduledStartTime"], "2026-03-11T08:00:00");
  EXPECT_EQ(changes["scheduledEndTime"], "2026-03-11T09:00:00");
}

// The session ends under an open form.
TEST_F(ScheduleForm, WhatIsTypedWaitsForItsPerson) {
  open();
  PageDriver page(container, {420, 900});
  ASSERT_TRUE(page.shows(u"Create"_s));
  page.type(u"Review"_s);
  page.click(u"Search contacts or enter an email address"_s);
  page.type(u"bea@example.org,"_s);
  EXPECT_TRUE(ui::Unsaved::any());
  await(account()->logout());
  ASSERT_TRUE(waitUntil([] { return !ui::Unsaved::any(); })) << "the page has gone";

  const auto opened = [&](const QString& who) {
    signIn(who);
    auto form = std::make_unique<ui::CreateMeetingModel>();
    form->startWith(container);
    return form;
  };
  EXPECT_EQ(opened(u"ben"_s)->title()->text(), QString());
  auto form = opened(u"ana"_s);
  EXPECT_EQ(form->title()->text(), u"Review"_s);
  EXPECT_EQ(form->invitees().value(0).email, u"bea@example.org"_s);
  form.reset();  // left by himself
  EXPECT_EQ(opened(u"ana"_s)->title()->text(), QString());
}

// By Escape, by a click beside it, by a call or a link, or because the session ends.
TEST_F(ScheduleForm, WhateverWasChangedIsMissedWhenItIsLeft) {
  using Form = ui::CreateMeetingModel;
  const struct {
    const char* what;
    std::function<void(Form&)> change;
    std::function<QVariant(Form&)> value;
  } cases[] = {{"the title", [](Form& form) { form.title()->type(u"Review"_s); },
                [](Form& form) { return form.title()->text(); }},
               {"the day", [](Form& form) { form.setDay(form.day().addDays(2)); },
                [](Form& form) { return form.day(); }},
               {"the time", [](Form& form) { form.setClock(form.clock() + 30); },
                [](Form& form) { return form.clock(); }},
               {"the length", [](Form& form) { form.setMinutes(90); },
                [](Form& form) { return form.minutes(); }},
               {"the zone", [](Form& form) { form.setZone(u"America/New_York"_s); },
                [](Form& form) { return form.zone(); }},
               {"how it repeats",
                [](Form& form) {
                  auto series = form.recurrence();
                  series.on = true;
                  series.interval = 3;
                  form.setRecurrence(series);
                },
                [](Form& form) { return form.recurrence().interval; }},
               {"an option",
                [](Form& form) {
                  auto options = form.options();
                  options.ringAtStart = true;
                  form.setOptions(options);
                },
                [](Form& form) { return form.options().ringAtStart; }},
               {"whom to invite", [](Form& form) { form.invite()->setText(u"bea@example.org,"_s); },
                [](Form& form) { return form.invitees().size(); }},
               {"an address in its box", [](Form& form) { form.invite()->setText(u"bea@exam"_s); },
                [](Form& form) { return form.invite()->text(); }}};
  settings = {{"timeZone", "Europe/Berlin"},
              {"defaultMeetingDurationMinutes", 45},
              {"defaultRequirePasscode", true}};
  people = Json::array({{{"id", 3},
                         {"participantRole", "PARTICIPANT"},
                         {"invitationStatus", "INVITED"},
                         {"participantEmail", "b@x.org"}}});
  meeting.update({{"isPasswordProtected", true}, {"meetingPassword", "2468"}});
  goHome();
  for (const QString& meetingId : {QString(), u"7"_s}) {
    const auto opened = [&] {
      auto form = std::make_unique<Form>();
      form->setProperty("meetingId", meetingId);
      form->startWith(container);
      const auto filled = [&] { return !form->loading() && !form->passcode()->text().isEmpty(); };
      EXPECT_TRUE(waitUntil(filled));
      return form;
    };
    for (const auto& [what, change, value] : cases) {
      SCOPED_TRACE(testing::Message() << what << (meetingId.isEmpty() ? "" : " of a meeting"));
      auto form = opened();
      EXPECT_FALSE(form->unsaved());
      change(*form);
      EXPECT_TRUE(form->unsaved());
      const auto changed = value(*form);
      Q_EMIT form->edited();  // as its page lets it

      await(account()->logout());
      form.reset();
      signIn(u"ana"_s);
      form = opened();
      EXPECT_TRUE(form->unsaved());
      EXPECT_EQ(value(*form), changed);
    }
  }
}

TEST_F(ScheduleForm, ADraftUndoesNothingThatWasChangedElsewhereMeanwhile) {
  const auto invited = [](int id, const char* email) {
    return Json{{"id", id},
                {"participantRole", "PARTICIPANT"},
                {"invitationStatus", "INVITED"},
                {"participantEmail", email}};
  };
  people = Json::array({invited(3, "bea@x.org"), invited(4, "carl@x.org")});
  goHome();
  const auto opened = [&] {
    auto form = std::make_unique<ui::CreateMeetingModel>();
    form->setProperty("meetingId", u"7"_s);
    form->startWith(container);
    EXPECT_TRUE(waitUntil([&] { return !form->loading(); }));
    return form;
  };
  auto form = opened();
  form->setMinutes(90);
  form->setInvitees({ui::Invitee::typed(u"carl@x.org"_s), ui::Invitee::typed(u"eve@x.org"_s)});
  Q_EMIT form->edited();  // as its page lets it
  await(account()->logout());
  form.reset();

  meeting.update({{"waitingRoomEnabled", true}, {"ringAtStart", true}});
  people += invited(5, "dora@x.org");
  signIn(u"ana"_s);
  form = opened();
  EXPECT_TRUE(form->unsaved());
  EXPECT_EQ(form->minutes(), 90);
  EXPECT_TRUE(form->options().waitingRoom);
  QStringList emails;
  for (const auto& one : form->invitees()) emails += one.email;
  EXPECT_EQ(emails, (QStringList{u"carl@x.org"_s, u"dora@x.org"_s, u"eve@x.org"_s}));
  form->save();
  ASSERT_TRUE(waitUntil([&] { return form->done(); }));
  const Json changes = sent("PUT", u"/meetings/7"_s).last();
  EXPECT_EQ(changes["waitingRoomEnabled"], true);
  EXPECT_FALSE(changes.contains("ringAtStart"));
  EXPECT_EQ(changes["scheduledEndTime"], "2026-03-10T06:00:00");
}

// Sent once more, everything would be there twice.
TEST_F(ScheduleForm, WhatFailsAfterTheMeetingExistsIsANote) {
  refusals[u"POST /meetings/7/invitations/send"_s] =
      FakeSender::json(400, {{"message", "No such address"}});
  open();
  PageDriver page(container, {420, 900});
  ASSERT_TRUE(page.shows(u"Create"_s));
  page.type(u"Review"_s);
  page.click(u"Search contacts or enter an email address"_s);
  page.type(u"bea@example.org,carl@example.org,"_s);
  save(page);
  ASSERT_TRUE(closes());
  EXPECT_EQ(said(), u"Meeting scheduled successfully • Invitations failed: No such address"_s);

  // Who could not be invited waits in the meeting's own form, however often it fails.
  people = Json::array({{{"id", 3},
                         {"participantRole", "PARTICIPANT"},
                         {"invitationStatus", "INVITED"},
                         {"participantEmail", "Bea@example.org"}}});
  const auto sendsThem = [&] {
    service->calls.clear();
    if (!page.shows(u"carl@example.org"_s)) return false;
    // A meeting that ends under the form closes it.
    router->go(u"/home"_s);
    EXPECT_TRUE(waitUntil([&] { return !page.find(u"carl@example.org"_s); }));
    router->push(u"/meetings/create"_s, u"7"_s).detach();
    EXPECT_TRUE(page.shows(u"carl@example.org"_s));
    save(page);
    EXPECT_TRUE(closes());
    return sent("POST", u"/meetings/7/invitations/send"_s).value(0)["emails"] ==
           Json::array({"carl@example.org"});
  };
  ASSERT_EQ(ui::Toasts::instance().actionLabel(), u"Edit"_s);
  for (int i = 0; i < 2; ++i) ui::Toasts::instance().act();
  ASSERT_TRUE(sendsThem());
  router->push(u"/meetings/create"_s, u"7"_s).detach();
  ASSERT_TRUE(page.shows(u"carl@example.org"_s));
  ui::Toasts::instance().act();
  deliverEvents();
  EXPECT_EQ(router->pages().size(), 2) << "the form is open already";
  router->go(u"/home"_s);

  refusals.clear();
  await(account()->logout());
  signIn(u"ben"_s);
  EXPECT_FALSE(ui::Toasts::instance().isVisible());
  EXPECT_TRUE(container.read(ui::uninvited(container, u"7"_s)).isEmpty());
  await(account()->logout());
  signIn(u"ana"_s);
  router->go(u"/home"_s);
  router->push(u"/meetings/create"_s, u"7"_s).detach();
  ASSERT_TRUE(sendsThem());
  EXPECT_EQ(said(), u"Meeting updated successfully · Invitation sent"_s);
}

// The service may take longer than he stays.
TEST_F(ScheduleForm, WhomSomebodyInvitesNobodyElseLearns) {
  refusals[u"POST /meetings/7/invitations/send"_s] =
      FakeSender::json(403, {{"message", "Not your meeting"}});
  goHome();
  for (const QString& meetingId : {QString(), u"7"_s}) {
    SCOPED_TRACE(meetingId.toStdString());
    ui::CreateMeetingModel form;
    form.setProperty("meetingId", meetingId);
    form.startWith(container);
    ASSERT_TRUE(waitUntil([&] {
      return !form.loading() && !container.read(providers::userSettingsProvider).isLoading();
    }));
    form.title()->type(u"Review"_s);
    form.setInvitees({ui::Invitee::typed(u"bea@example.org"_s)});
    service->calls.clear();
    service->gated = meetingId.isEmpty() ? u"/meetings"_s : u"/meetings/7"_s;
    auto late = service->gate.emplace();
    form.save();
    ASSERT_TRUE(waitUntil([&] { return !service->calls.isEmpty(); }));
    if (!meetingId.isEmpty()) {
      std::exchange(late, service->gate.emplace()).complete();
      ASSERT_TRUE(waitUntil([&] { return sent("PUT", u"/meetings/7"_s).size() == 1; }));
    }
    service->gate.reset();
    await(account()->logout());
    signIn(u"ben"_s);
    late.complete();
    ASSERT_TRUE(waitUntil([&] { return form.done(); }));
    EXPECT_EQ(sent("POST", u"/meetings/7/invitations/send"_s).size(), 0) << "nor in his name";
    EXPECT_EQ(ui::Toasts::instance().actionLabel(), QString());
    EXPECT_TRUE(container.read(ui::uninvited(container, u"7"_s)).isEmpty());
    await(account()->logout());
    signIn(u"ana"_s);
    EXPECT_EQ(container.read(ui::uninvited(container, u"7"_s)), QStringList{u"bea@example.org"_s});
    container.set(ui::uninvited(container, u"7"_s), {});
  }
}

TEST_F(ScheduleForm, TheMessageLeadsToNoFormAboveAMeeting) {
  refusals[u"POST /meetings/7/invitations/send"_s] = FakeSender::json(400, Json::object());
  for (const bool isInside : {true, false}) {
    goHome();
    if (isInside) router->go(u"/room/8"_s);
    ui::CreateMeetingModel form;
    form.startWith(container);
    form.title()->type(u"Review"_s);
    form.setInvitees({ui::Invitee::typed(u"bea@example.org"_s)});
    form.save();
    ASSERT_TRUE(waitUntil([&] { return form.done(); }));
    EXPECT_EQ(ui::Toasts::instance().actionLabel(), isInside ? QString() : u"Edit"_s);
    router->go(u"/room/8"_s);
    ui::Toasts::instance().act();
    deliverEvents();
    EXPECT_EQ(router->location(), u"/room/8"_s);
  }
}

TEST_F(ScheduleForm, LeavingAsksOnlyWhenSomethingWouldBeLost) {
  settings = {{"defaultRequirePasscode", true}};
  open();
  PageDriver page(container, {420, 900});
  ASSERT_TRUE(page.shows(u"Create"_s));
  ASSERT_TRUE(waitUntil([&] { return page.window().activeFocusItem() != nullptr; }));
  page.type(u"R"_s);
  page.press(Qt::Key_Escape);
  ASSERT_TRUE(page.shows(u"Discard changes?"_s));
  page.click(u"Keep editing"_s);
  ASSERT_TRUE(waitUntil([&] { return !page.find(u"Discard changes?"_s); }));
  ASSERT_TRUE(waitUntil([&] { return page.focusedText() == u"R"_s; }));
  page.press(Qt::Key_Backspace);
  page.press(Qt::Key_Escape);
  EXPECT_TRUE(closes());
  EXPECT_EQ(sent("POST", u"/meetings"_s).size(), 0);
}

// Its field gives back other characters than it was given.
TEST_F(ScheduleForm, AnAgendaOfAnotherProgramIsNotTakenForATypedOne) {
  meeting["description"] = u"a\r\nb\rc\u2028d\u2029e\u00a0f\r\n"_s;
  open(u"7"_s);
  PageDriver page(container, {1280, 1400});
  ASSERT_TRUE(page.shows(u"a\nb\nc\nd\ne f\n"_s));
  EXPECT_FALSE(ui::Unsaved::any());
  meeting["description"] = "Changed elsewhere";
  page.click(u"Save"_s);
  ASSERT_TRUE(closes());
  EXPECT_FALSE(sent("PUT", u"/meetings/7"_s).last().contains("description"));
}

TEST_F(ScheduleForm, AMeetingIsChangedOnTheClocksOfItsZone) {
  refusals[u"GET /meetings/7"_s] = FakeSender::json(500, Json::object());
  open(u"7"_s);
  PageDriver page(container, {1280, 1400});
  ASSERT_TRUE(page.shows(u"Retry"_s));
  refusals.clear();
  people = Json::array({{{"id", 3},
                         {"participantRole", "PARTICIPANT"},
                         {"invitationStatus", "INVITED"},
                         {"participantName", "Bea"},
                         {"participantEmail", "b@x.org"}}});
  page.click(u"Retry"_s);
  ASSERT_TRUE(page.shows(u"10:00 AM"_s));
  EXPECT_TRUE(page.find(u"GMT(+5:30), New Delhi/Mumbai"_s));
  EXPECT_TRUE(page.find(u"Bea"_s));
  EXPECT_FALSE(page.find(u"Recurring Meeting"_s));

  page.click(u"Old agenda"_s);
  QTest::keyClick(&page.window(), Qt::Key_A, Qt::ControlModifier);
  page.press(Qt::Key_Delete);
  refusals[u"PUT /meetings/7"_s] =
      FakeSender::json(400, {{"errors", {{"description", "Say something"}}}});
  page.click(u"Save"_s);
  ASSERT_TRUE(page.shows(u"Say something"_s));
  refusals.clear();
  page.click(u"Save"_s);
  ASSERT_TRUE(closes());
  const Json changes = sent("PUT", u"/meetings/7"_s).last();
  EXPECT_EQ(changes["description"], "");
  for (const auto* untouched : {"scheduledStartTime", "maxParticipants", "recurrenceUnit"})
    EXPECT_FALSE(changes.contains(untouched)) << untouched;
  EXPECT_EQ(sent("POST", u"/meetings/7/invitations/send"_s).size(), 0);
}

// The dialog over a wide window, with what only it has.
TEST_F(ScheduleForm, ADialogChangesASeriesAndWhoIsInvited) {
  meeting.update({{"isRecurringRoom", true},
                  {"recurrenceUnit", "WEEK"},
                  {"recurrenceInterval", 2},
                  {"recurrenceDaysOfWeek", "TUESDAY"}});
  const auto invited = [](int id, const char* email) {
    return Json{{"id", id},
                {"participantRole", "PARTICIPANT"},
                {"invitationStatus", "INVITED"},
                {"participantName", email},
                {"participantEmail", email}};
  };
  people = Json::array({invited(3, "bea@x.org"), invited(4, "carl@x.org")});
  refusals[u"DELETE /meetings/7/participants/4"_s] =
      FakeSender::json(403, {{"message", "He stays"}});
  goHome();
  PageDriver page(container, {1280, 1000});
  const auto closed = ui::openPage(container, u"/meetings/create"_s, u"7"_s);
  ASSERT_TRUE(page.shows(u"Edit Meeting"_s));
  ASSERT_TRUE(page.shows(u"Weekly"_s));
  ASSERT_TRUE(page.shows(u"carl@x.org"_s));
  // The keyboard stays on a day that it has turned off and on.
  ASSERT_TRUE(tabsTo(page, u"F"_s));
  for (int i = 0; i < 3; ++i) page.press(Qt::Key_Space);
  EXPECT_EQ(page.focusedText(), u"F"_s);
  for (int i = 0; i < 2; ++i) {
    ASSERT_TRUE(tabsTo(page, u"Remove"_s));
    page.press(Qt::Key_Space);
  }
  page.click(u"Save"_s);
  ASSERT_TRUE(waitUntil([&] { return closed.done(); }));
  const Json changes = sent("PUT", u"/meetings/7"_s).last();
  EXPECT_EQ(changes["recurrenceDaysOfWeek"], Json::array({"TUESDAY", "FRIDAY"}));
  EXPECT_EQ(changes["recurrenceEndRule"], "NONE");
  EXPECT_FALSE(changes.contains("recurrenceMonthlyMode"));
  EXPECT_EQ(sent("DELETE", u"/meetings/7/participants/3"_s).size(), 1);
  EXPECT_EQ(said(), u"Meeting updated successfully · carl@x.org: He stays"_s);
}

// Its refusal would be told to nobody.
TEST_F(ScheduleForm, ADialogStaysWhileItIsSent) {
  goHome();
  PageDriver page(container, {1280, 1000});
  const auto closed = ui::openPage(container, u"/meetings/create"_s);
  ASSERT_TRUE(page.shows(u"Schedule Meeting"_s));
  ASSERT_TRUE(waitUntil([&] { return page.window().activeFocusItem() != nullptr; }));
  page.type(u"Review"_s);
  refusals[u"POST /meetings"_s] = FakeSender::json(400, {{"errors", {{"title", "Taken"}}}});
  const auto gate = service->gate.emplace();
  page.click(u"Save"_s);
  ASSERT_TRUE(waitUntil([&] { return sent("POST", u"/meetings"_s).size() == 1; }));
  page.press(Qt::Key_Escape);
  EXPECT_FALSE(page.find(u"Discard changes?"_s));
  service->gate.reset();
  gate.complete();
  EXPECT_TRUE(page.shows(u"Taken"_s));
  EXPECT_FALSE(closed.done());
}

TEST_F(ScheduleForm, AStartThatHasPassedIsSaidAtItsField) {
  settings = {{"timeZone", "America/New_York"}};
  goHome();
  auto form = std::make_unique<ui::CreateMeetingModel>();
  form->startWith(container);
  ASSERT_TRUE(waitUntil([&] { return form->zone() == u"America/New_York"_s; }));
  form->title()->type(u"Review"_s);
  // The same reading, hours earlier.
  form->setZone(u"Europe/Berlin"_s);
  form->save();
  EXPECT_EQ(form->when()->error(), u"This time has already passed"_s);
  form->setDay(form->day().addDays(1));
  EXPECT_EQ(form->when()->error(), QString());
  const auto gate = service->gate.emplace();
  form->save();
  // Its end is told wherever the user is by then.
  form.reset();
  service->gate.reset();
  gate.complete();
  EXPECT_TRUE(waitUntil([] { return said() == u"Meeting scheduled successfully"_s; }));
  EXPECT_EQ(sent("POST", u"/meetings"_s).value(0)["hostTimeZone"], "Europe/Berlin");
}

TEST_F(ScheduleForm, WhatIsWrongFarAboveComesIntoSight) {
  refusals[u"POST /meetings"_s] =
      FakeSender::json(400, {{"errors", {{"recurrenceDayOfMonth", "Not on that day"}}}});
  open();
  PageDriver page(container, {420, 600});
  ASSERT_TRUE(page.shows(u"Create"_s));
  ASSERT_TRUE(waitUntil([&] { return page.window().activeFocusItem() != nullptr; }));
  page.type(u"Review"_s);
  ASSERT_TRUE(tabsTo(page, u"Recurring Meeting"_s));
  page.press(Qt::Key_Space);
  ASSERT_TRUE(tabsTo(page, u"Participant Screen Share"_s));
  save(page);
  ASSERT_TRUE(page.shows(u"Not on that day"_s));
  const auto place = [&](const QString& text) {
    const auto* item = page.find(text);
    return item->mapToScene({0, item->height() / 2}).y();
  };
  EXPECT_TRUE(waitUntil(
      [&] { return place(u"Not on that day"_s) > 60 && place(u"Not on that day"_s) < 600; }));

  // What is scrolled away lies below the title's bar and takes no clicks there.
  auto* view = page.find(u"30 minutes"_s);
  while (!view->property("contentY").isValid()) view = view->parentItem();
  const auto away = place(u"30 minutes"_s) - place(u"Create"_s);
  view->setProperty("contentY", view->property("contentY").toReal() + away);
  refusals.clear();
  page.click(u"Create"_s);
  EXPECT_TRUE(closes());
}

TEST_F(ScheduleForm, ANewMeetingWithoutChatIsToldSo) {
  goHome();
  PageDriver page(container, {1280, 1000});
  const auto closed = ui::openPage(container, u"/meetings/create"_s);
  ASSERT_TRUE(page.shows(u"Schedule Meeting"_s));
  ASSERT_TRUE(waitUntil([&] { return page.window().activeFocusItem() != nullptr; }));
  page.type(u"Review"_s);
  ASSERT_TRUE(waitUntil([&] { return page.focusedText() == u"Review"_s; }));
  page.press(Qt::Key_Escape);
  ASSERT_TRUE(page.shows(u"Discard changes?"_s));
  EXPECT_FALSE(closed.done());
  page.click(u"Keep editing"_s);
  ASSERT_TRUE(waitUntil([&] { return !page.find(u"Discard changes?"_s); }));
  // A click beside the dialog, as soon as it is no second half of a double click.
  ASSERT_TRUE(waitUntil([&] {
    testing_kit::clickAt(page.window(), {10, 10});
    return page.find(u"Discard changes?"_s) || closed.done();
  }));
  EXPECT_FALSE(closed.done());
  page.click(u"Keep editing"_s);
  ASSERT_TRUE(waitUntil([&] { return !page.find(u"Discard changes?"_s); }));
  ASSERT_TRUE(tabsTo(page, u"Participant chat"_s, true));
  page.press(Qt::Key_Space);
  page.click(u"Save"_s);
  ASSERT_TRUE(waitUntil([&] { return closed.done(); }));
  EXPECT_EQ(sent("PUT", u"/meetings/7/chat/permission"_s).value(0)["chatPermission"], "NO_ONE");
}

}  // namespace
