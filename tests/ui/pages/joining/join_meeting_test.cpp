#include "join_meeting_model.h"

#include "door.h"
#include "providers/joining/join_values.h"
#include "recent_meetings_menu_model.h"

using namespace testing_kit;

namespace {

const QString preview = u"/room/m1/preview"_s;

class JoinPage : public Door {
 protected:
  void open(const QVariantMap& inputs) {
    model.emplace();
    for (const auto& [name, value] : inputs.asKeyValueRange())
      model->setProperty(name.toLatin1(), value);
    model->startWith(container);
    settle();
  }
  // What the user reads or where he is.
  QString outcome() {
    if (location() != u"/landing"_s) return location();
    for (const auto& text : {model->meetingId()->error(), model->name()->error(),
                             model->passcode()->error(), model->error()})
      if (!text.isEmpty()) return text;
    return {};
  }

  std::optional<ui::JoinMeetingModel> model;
};

TEST_F(JoinPage, EveryRoadLeadsOnOrSaysWhatToDo) {
  struct Case {
    const char* what;
    QString typed;
    Json change;
    QString outcome;
    QString name = u"Ada"_s;
    QString passcode;
    int lookupStatus = 200;
    int passcodeStatus = 200;
  };
  const Case cases[] = {
      {"an open meeting", u" m1 "_s, Json::object(), preview},
      {"a pasted link", u"https://meet.example/join/m1"_s, Json::object(), preview},
      {"nothing", u" "_s, Json::object(), u"Please enter a meeting ID"_s},
      {"no name", u"m1"_s, Json::object(), u"Please enter your name"_s, u" "_s},
      {"a short name", u"m1"_s, Json::object(), u"Name must be at least 2 characters"_s, u"A "_s},
      {"another number", u"m2"_s, Json::object(),
       u"Meeting not found. Please check the ID and try again."_s},
      {"a service in trouble", u"m1"_s, Json::object(),
       u"Couldn't reach the meeting service. Check your connection and try again."_s, u"Ada"_s,
       QString(), 503},
      {"cancelled",
       u"m1"_s,
       {{"meetingStatus", "CANCELLED"}},
       u"This meeting has been cancelled"_s},
      {"not begun", u"m1"_s, {{"meetingStatus", "SCHEDULED"}}, preview},
      {"over", u"m1"_s, {{"meetingStatus", "ENDED"}}, u"/room/m1/waiting"_s},
      {"open before its host",
       u"m1"_s,
       {{"meetingStatus", "SCHEDULED"}, {"joinBeforeHost", true}},
       preview},
      {"no passcode", u"m1"_s, {{"isPasswordProtected", true}}, u"Password is required"_s},
      {"the passcode", u"m1"_s, {{"isPasswordProtected", true}}, preview, u"Ada"_s, u"123"_s},
      {"a link with the passcode",
       u"https://meet.example/join/m1?pwd=MTIz"_s,
       {{"isPasswordProtected", true}},
       preview},
      {"a wrong passcode",
       u"m1"_s,
       {{"isPasswordProtected", true}},
       u"Incorrect meeting password. Please check and try again."_s,
       u"Ada"_s,
       u"12"_s,
       200,
       403},
      {"too many wrong ones",
       u"m1"_s,
       {{"isPasswordProtected", true}},
       u"Too many incorrect attempts. Please try again in a few minutes."_s,
       u"Ada"_s,
       u"12"_s,
       200,
       429},
  };
  const Json plain = meeting;
  for (const auto& one : cases) {
    meeting = plain;
    meeting.update(one.change);
    lookupStatus = one.lookupStatus;
    passcodeStatus = one.passcodeStatus;
    router->go(u"/landing"_s);
    open({});
    model->meetingId()->setText(one.typed);
    model->name()->setText(one.name);
    model->passcode()->setText(one.passcode);
    service->gate.emplace();
    model->submit();
    model->submit();
    std::exchange(service->gate, std::nullopt)->complete();
    settle();
    EXPECT_EQ(outcome(), one.outcome) << one.what;
    EXPECT_FALSE(model->busy()) << one.what;
    EXPECT_LE(router->pages().size(), 2) << one.what;
  }
}

TEST_F(JoinPage, AnInvitationFillsTheFieldsItSpeaksOf) {
  open({});
  model->meetingId()->type(u"Weekly https://meet.example/join/m1?pwd=MTIz Meeting ID: m1"_s);
  EXPECT_EQ(model->meetingId()->text(), u"m1"_s);
  EXPECT_EQ(model->passcode()->text(), u"123"_s);
}

// He reads "482", and his keyboard types "٤٨٢". Whoever has set "٤٨٢" finds it, too.
TEST_F(JoinPage, APasscodeIsRightInAnyDigits) {
  meeting["isPasswordProtected"] = true;
  for (const auto& set : {u"482"_s, u"٤٨٢"_s}) {
    rightPasscode = set;
    router->go(u"/landing"_s);
    open({});
    model->name()->type(u"Ada"_s);
    model->meetingId()->type(u"m1"_s);
    model->passcode()->type(u"٤٨٢"_s);
    model->submit();
    settle();
    EXPECT_EQ(outcome(), preview);
    EXPECT_EQ(container.read(providers::joinValuesProvider(u"m1"_s)).passcode, set);
  }
}

TEST_F(JoinPage, APasscodeStaysWithItsMeeting) {
  meeting["isPasswordProtected"] = true;
  passcodeStatus = 403;
  const struct {
    const char* what;
    std::function<void()> choose;
    QString passcode;
  } cases[] = {
      {"the same once more", [&] { model->takeRecent(u"m1"_s, {}); }, u"12"_s},
      {"a recent one", [&] { model->takeRecent(u"m2"_s, {}); }, {}},
      {"a link", [&] { model->meetingId()->type(u"https://meet.example/join/m2"_s); }, {}},
      {"a link with its own",
       [&] { model->meetingId()->type(u"https://meet.example/join/m2?pwd=MTIz Bye"_s); }, u"123"_s},
      {"typed", [&] { model->meetingId()->type(u"m12"_s); }, {}}};
  for (const auto& one : cases) {
    router->go(u"/landing"_s);
    open({});
    model->name()->type(u"Ada"_s);
    model->passcode()->type(u"12"_s);
    model->meetingId()->type(u"m1"_s);
    EXPECT_EQ(model->passcode()->text(), u"12"_s) << "typed before the number";
    model->submit();
    settle();
    EXPECT_EQ(outcome(), u"Incorrect meeting password. Please check and try again."_s);
    one.choose();
    EXPECT_EQ(model->passcode()->text(), one.passcode) << one.what;
  }
}

TEST_F(JoinPage, ALinkLeadsARememberedGuestStraightOn) {
  router->go(u"/landing"_s);
  open({{u"token"_s, u"m1"_s}});
  EXPECT_EQ(outcome(), QString()) << "nothing is wrong before he could type";
  model->submit();
  EXPECT_EQ(outcome(), u"Please enter your name"_s);

  container.read(services::storageServiceProvider)->setString(u"guest_display_name"_s, u"Ada"_s);
  open({{u"token"_s, u"m1"_s}, {u"rejoin"_s, true}});
  EXPECT_EQ(outcome(), QString()) << "who has left a meeting decides for himself to return";
  EXPECT_FALSE(model->asksPasscode());

  meeting["isPasswordProtected"] = true;
  open({{u"token"_s, u"m1"_s}, {u"pwd"_s, u"MTIz"_s}});
  EXPECT_EQ(location(), preview);
  const providers::JoinValues entered{u"Ada"_s, u"Stand-up"_s, u"123"_s};
  EXPECT_EQ(container.read(providers::joinValuesProvider(u"m1"_s)), entered);
  EXPECT_EQ(container.read(providers::joinValuesProvider(u"m2"_s)), providers::JoinValues());
}

// Several people share a computer.
TEST_F(JoinPage, AnotherNameIsAnotherGuestUnlessItIsCorrectedOnTheWay) {
  const auto storage = container.read(services::storageServiceProvider);
  const auto enter = [&](const QString& name, const QString& id = u"m1"_s) {
    meeting["meetingUuid"] = id.toStdString();
    router->go(u"/landing"_s);
    open({});
    model->meetingId()->setText(u"m1"_s);
    model->name()->setText(name);
    model->submit();
    settle();
    return storage->getOrCreateGuestParticipantId();
  };
  const auto leave = [&] { container.set(providers::joinValuesProvider(u"m1"_s), {}); };
  const QString jan = enter(u"Jna"_s);
  EXPECT_EQ(enter(u"Jan"_s), jan);
  leave();
  EXPECT_EQ(enter(u"Jan"_s), jan) << "he comes again";
  const QString jana = enter(u"Jana"_s);
  EXPECT_NE(jana, jan) << "she went back from the preview that opened for him";
  EXPECT_EQ(enter(u"Jana K."_s), jana);
  const QString other = enter(u"Jana"_s, u"m2"_s);
  EXPECT_NE(other, jana) << "another meeting";
  meeting["meetingStatus"] = "ENDED";
  EXPECT_NE(enter(u"Jan"_s, u"m3"_s), other) << "one that is over may begin again";
}

TEST_F(JoinPage, TheHostStartsTheMeetingFromHere) {
  meeting["meetingStatus"] = "SCHEDULED";
  meeting["isPasswordProtected"] = true;
  passcodeStatus = 403;
  router->go(u"/landing"_s);
  open({});
  model->name()->setText(u"Ana"_s);
  model->meetingId()->setText(u"m1"_s);
  model->passcode()->setText(u"forgotten"_s);
  model->submit();
  settle();
  ASSERT_TRUE(model->offersHostSignIn());
  model->signIn();
  EXPECT_EQ(container.read(providers::pendingJoinProvider)->meetingId, u"m1"_s);

  signIn();
  open({{u"token"_s, u"m1"_s}});
  EXPECT_EQ(service->count(u"/meetings/m1/start"_s), 1);
  EXPECT_EQ(location(), preview);
}

TEST_F(JoinPage, SigningInLeadsBackToTheMeetingUnlessItIsGivenUp) {
  const auto pending = [&] { return container.read(providers::pendingJoinProvider); };
  router->go(u"/landing"_s);
  open({});
  model->meetingId()->setText(u"https://meet.example/join/m1"_s);
  model->passcode()->setText(u"123"_s);
  model->signIn();
  settle();
  EXPECT_EQ(location(), u"/login"_s);
  EXPECT_EQ(pending(), (providers::PendingJoin{u"m1"_s, u"123"_s}));
  router->pop();
  settle();
  EXPECT_EQ(pending(), std::nullopt);
}

TEST_F(JoinPage, LeavingEndsTheSearch) {
  router->go(u"/landing"_s);
  open({});
  model->name()->setText(u"Ada"_s);
  model->meetingId()->setText(u"m1"_s);
  service->gate.emplace();
  model->submit();
  settle();
  EXPECT_TRUE(model->busy());
  model.reset();
  std::exchange(service->gate, std::nullopt)->complete();
  settle();
  EXPECT_EQ(location(), u"/landing"_s);
}

TEST_F(JoinPage, TypingDoesNotChangeTheMeetingThatIsBeingStarted) {
  meeting["meetingStatus"] = "SCHEDULED";
  signIn();
  router->go(u"/landing"_s);
  const auto answer = service->answer;
  service->answer = [&](const core::HttpRequest& call) {
    if (call.path.endsWith(u"/start")) {
      model->meetingId()->setText(u"m2"_s);
      EXPECT_TRUE(model->starts());
    }
    return answer(call);
  };
  open({{u"token"_s, u"m1"_s}});
  EXPECT_EQ(location(), preview);
}

TEST(RecentMeetings, AreSuggestedByNumberAndTitle) {
  QList<data::RecentMeeting> recent;
  const auto add = [&](const QString& id, const QString& title) {
    recent += data::RecentMeeting{
        .meetingUuid = u"u"_s + QString::number(recent.size()), .publicJoinId = id, .title = title};
  };
  add(u"1200"_s, u"Review"_s);
  add(u"4711"_s, u"Room 12"_s);
  add(u"1200"_s, u"Review, earlier"_s);
  add(u"9912"_s, u"Other"_s);
  const auto titles = [&](const QString& typed) {
    QStringList found;
    for (const auto& meeting : ui::suggestMeetings(recent, typed)) found += meeting.title;
    return found;
  };
  EXPECT_EQ(titles(u" 12"_s), (QStringList{u"Review"_s, u"Room 12"_s}));
  EXPECT_EQ(titles(u"REV"_s), (QStringList{u"Review"_s}));
  for (int i = 0; i < 9; ++i) add(QString::number(i), u"More"_s);
  EXPECT_EQ(titles(QString()).size(), 6);
}

}  // namespace
