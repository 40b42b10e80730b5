// From a press on the button to the share, with a real window.
#include "providers/choices/switches.h"
#include "providers/whiteboard/whiteboard_controller.h"
#include "testing/meeting.h"
#include "testing/other_program.h"
#include "ui/pages/auth/page_driver.h"
#include "ui/room/screen_share/screen_choice.h"
#include "ui/widgets/toasts.h"

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace ui {
namespace {

using media::ScreenSource;
using Kind = ScreenSource::Kind;
using testing_kit::rest;
using testing_kit::useAnotherProgram;
using testing_kit::waitUntil;

ScreenSource source(const QString& id, const QString& title, Kind kind = Kind::window) {
  QImage picture(240, 160, QImage::Format_RGB32);
  picture.fill(QColor::fromHsv(qHash(id) % 360, 120, 200));
  return {id, title, kind, {1200, 800}, picture};
}

TEST(ScreenChoice, IsFoundAgainButNeverReplacedByWhatWasNotChosen) {
  using Sources = std::vector<ScreenSource>;
  struct Case {
    const char* what;
    ScreenChoice choice;
    Sources present;
    std::optional<QString> found;
  };
  const auto left = source(u"s1"_s, u"Left"_s, Kind::screen);
  const auto right = source(u"s2"_s, u"Right"_s, Kind::screen);
  const auto notes = source(u"w1"_s, u"Notes"_s);
  const std::vector<Case> cases{
      {"is still there", {notes, {}}, {source(u"w1"_s, u"Notes*"_s)}, u"w1"_s},
      {"has a new id", {notes, {u"w2"_s}}, {source(u"w3"_s, u"Notes"_s)}, u"w3"_s},
      {"another of the same name", {notes, {u"w2"_s}}, {source(u"w2"_s, u"Notes"_s)}, {}},
      {"a window is gone", {notes, {}}, {source(u"w3"_s, u"Mail"_s)}, {}},
      {"the only screen", {left, {}}, {source(u"s9"_s, u"New"_s, Kind::screen)}, u"s9"_s},
      {"one of two screens is gone", {left, {u"s2"_s}}, {right}, {}},
      {"no screen", {left, {}}, {}, {}}};
  for (const auto& one : cases)
    EXPECT_EQ(findAgain(one.choice, one.present), one.found) << one.what;
}

// The desktop's own question, answered by the test.
class Question final : public media::ScreenChooser {
 public:
  kit::Completer<std::optional<ScreenSource>> answer;
  int asked = 0;

  kit::Task<std::optional<ScreenSource>> ask() override {
    ++asked;
    answer = {};
    const auto mine = answer;
    co_return co_await mine;
  }
  void giveUp() override { answer.complete(std::nullopt); }
};

class ScreenShareTest : public testing_kit::Meeting {
 protected:
  void SetUp() override {
    client->sourceList = {source(u"s1"_s, u"Left"_s, Kind::screen),
                          source(u"s2"_s, u"Right"_s, Kind::screen), source(u"w1"_s, u"Notes"_s),
                          source(u"w2"_s, u"Mail"_s)};
    join();
    settle();
  }
  void annShares() {
    client->room->join({.sid = u"PA_1"_s, .identity = u"ann/1"_s, .name = u"Ann"_s});
    client->room->offer(u"ann/1"_s, {.sid = u"TR_ann"_s,
                                     .kind = media::TrackKind::video,
                                     .source = media::TrackSource::screenShare});
    settle();
  }
  void share(const QString& title) {
    driver.click(u"Not sharing"_s);
    driver.click(title);
    driver.click(u"Share"_s);
  }
  bool isSharing(const QString& id) {
    return driver.shows(u"Sharing"_s) && client->calls().contains(u"openScreen "_s + id);
  }
  bool hasOpened() { return called(u"openScreen"_s) > 0; }
  // PALVORA_PICTURES names a folder for looking at what the tests see.
  void keepPicture(const QString& name) {
    const auto folder = qEnvironmentVariable("PALVORA_PICTURES");
    if (folder.isEmpty()) return;
    rest();
    driver.window().grabWindow().save(folder + u'/' + name + u".png"_s);
  }

  PageDriver driver{container, {1100, 760}, u"ShareWindow/ShareWindow"_s};
};

TEST_F(ScreenShareTest, SharesThePickedWindowAndStops) {
  driver.click(u"Not sharing"_s);
  ASSERT_TRUE(driver.shows(u"Right"_s));
  driver.click(u"Share"_s);
  EXPECT_FALSE(hasOpened()) << "nothing is chosen yet";
  driver.click(u"Right"_s);
  driver.click(u"Apps"_s);
  driver.click(u"Share"_s);
  EXPECT_FALSE(hasOpened()) << "he no longer means a whole screen";
  driver.click(u"Mail"_s);
  driver.click(u"Screens"_s);
  keepPicture(u"picker"_s);
  driver.click(u"Share"_s);
  EXPECT_TRUE(isSharing(u"w2"_s));

  rest();
  driver.click(u"Sharing"_s);
  ASSERT_TRUE(driver.shows(u"Stop sharing"_s));
  keepPicture(u"sheet"_s);
  driver.click(u"Stop sharing"_s);
  EXPECT_TRUE(driver.shows(u"Not sharing"_s));
}

TEST_F(ScreenShareTest, WhoeverSharesUnderAWhiteboardIsToldThatNobodySeesIt) {
  const auto board = providers::whiteboardNotifierProvider(u"m1"_s);
  const auto watched = container.keep(board);
  container.holder(board)->onSession({.boardUuid = u"b1"_s, .state = u"open"_s});
  share(u"Right"_s);
  EXPECT_TRUE(isSharing(u"s2"_s));
  const QString note = u"Everyone sees your screen once the whiteboard is closed."_s;
  EXPECT_TRUE(driver.shows(note));

  Toasts::instance().hide();
  rest();
  driver.click(u"Sharing"_s);
  driver.click(u"Stop sharing"_s);
  wait(20s);  // nobody who leads the meeting is here: the board gives way
  share(u"Right"_s);
  EXPECT_TRUE(isSharing(u"s2"_s));
  settle();
  EXPECT_FALSE(driver.find(note));
}

TEST_F(ScreenShareTest, ThePickerWorksByKeyboard) {
  driver.click(u"Not sharing"_s);
  ASSERT_TRUE(driver.shows(u"Left"_s));
  ASSERT_TRUE(waitUntil([&] {
    driver.press(Qt::Key_Tab);
    return driver.focusedText() == u"Screens";
  }));
  driver.press(Qt::Key_Right);
  ASSERT_TRUE(driver.shows(u"Notes"_s));
  driver.press(Qt::Key_Tab);
  EXPECT_EQ(driver.focusedText(), u"Notes"_s);
  driver.press(Qt::Key_Right);
  EXPECT_EQ(driver.focusedText(), u"Mail"_s);
  driver.press(Qt::Key_Space);
  for (int i = 0; i < 3 && driver.focusedText() != u"Share"; ++i) driver.press(Qt::Key_Tab);
  driver.press(Qt::Key_Return);
  EXPECT_TRUE(isSharing(u"w2"_s));
}

TEST_F(ScreenShareTest, SharesNothingWhenThePickedWindowClosesOrThePickerIsLeft) {
  driver.click(u"Not sharing"_s);
  driver.click(u"Apps"_s);
  driver.click(u"Mail"_s);
  client->sourceList.pop_back();
  driver.click(u"Share"_s);
  EXPECT_TRUE(driver.shows(u"Screen source not found. Please try again."_s));

  rest();
  driver.click(u"Not sharing"_s);
  driver.click(u"Left"_s);
  driver.press(Qt::Key_Escape);
  settle();
  EXPECT_FALSE(hasOpened());
}

TEST_F(ScreenShareTest, ThePickerFollowsWhatOpensAndCloses) {
  container.holder(providers::screenSharePrefsProvider)
      ->set(&providers::ScreenSharePrefs::preferWindowShare, true);
  driver.click(u"Not sharing"_s);
  driver.click(u"Mail"_s);
  client->sourceList.back() = source(u"w3"_s, u"Letters\nto Ann"_s);
  pass(3s);
  EXPECT_TRUE(driver.shows(u"Letters to Ann"_s));
  EXPECT_FALSE(driver.find(u"Mail"_s));
  driver.click(u"Share"_s);
  settle();
  EXPECT_FALSE(hasOpened());
}

TEST_F(ScreenShareTest, WhoIsNoHostWaitsForOthers) {
  annShares();
  driver.click(u"Not sharing"_s);
  EXPECT_TRUE(driver.shows(u"Ann is sharing their screen. Ask them to stop first."_s));
  EXPECT_FALSE(hasOpened());
}

// The user's menu or the picker is open while somebody else begins to share.
TEST_F(ScreenShareTest, ASecondShareNeverBeginsOverAnother) {
  const QString busy = u"Ann is sharing their screen. Ask them to stop first."_s;
  driver.click(u"Not sharing"_s);
  driver.click(u"Left"_s);
  annShares();
  driver.click(u"Share"_s);
  EXPECT_TRUE(driver.shows(busy));
  EXPECT_FALSE(hasOpened());

  client->room->leave(u"ann/1"_s);
  rest();
  share(u"Left"_s);
  ASSERT_TRUE(isSharing(u"s1"_s));
  rest();
  driver.click(u"Sharing"_s);
  ASSERT_TRUE(driver.shows(u"Switch screen"_s));
  annShares();
  driver.click(u"Switch screen"_s);
  pass(300ms);
  EXPECT_TRUE(driver.shows(busy));
  EXPECT_EQ(called(u"openScreen"_s), 1);
}

class HostShareTest : public ScreenShareTest {
 protected:
  HostShareTest() { token["host"] = true; }
  int stopped() const { return service->count(stopPath); }

  const QString stopPath = u"/meetings/m1/livekit/participants/ann%2F1/stop-screen-share"_s;
};

TEST_F(HostShareTest, TakesOverOnlyOnceTheOwnShareIsThere) {
  annShares();
  driver.click(u"Not sharing"_s);
  driver.click(u"Share instead"_s);
  ASSERT_TRUE(driver.shows(u"Left"_s));
  driver.press(Qt::Key_Escape);
  settle();
  EXPECT_EQ(stopped(), 0) << "nothing took its place";

  rest();
  driver.click(u"Not sharing"_s);
  driver.click(u"Share instead"_s);
  driver.click(u"Left"_s);
  const auto opening = client->holdNext(u"openScreen"_s);
  driver.click(u"Share"_s);
  ASSERT_TRUE(waitUntil([&] { return hasOpened(); }));
  EXPECT_EQ(stopped(), 0);
  opening.complete();
  EXPECT_TRUE(waitUntil([&] { return stopped() == 1; }));
}

TEST_F(ScreenShareTest, SaysThatTheSharedWindowWasClosed) {
  share(u"Left"_s);
  ASSERT_TRUE(isSharing(u"s1"_s));
  const auto* shared =
      client->room->localParticipant().publication(media::TrackSource::screenShare);
  std::static_pointer_cast<media::FakeLocalTrack>(shared->track)->endCapture();
  const auto here = qScopeGuard([] { useAnotherProgram(false); });
  useAnotherProgram(true);
  testing_kit::await(client->room->unpublish(shared->sid));
  const QString note = u"What you were sharing was closed, so sharing has ended."_s;
  EXPECT_TRUE(driver.shows(note));
  showAppToast(u"Something else"_s, 1);
  useAnotherProgram(false);
  EXPECT_TRUE(driver.shows(note)) << "he did not read it there";
}

TEST_F(ScreenShareTest, WhoeverShowsSomethingAlreadyReadsThatNobodySeesIt) {
  const QString problem = u"Unable to start screen sharing."_s;
  const auto here = qScopeGuard([] { useAnotherProgram(false); });
  for (const bool isHere : {true, false}) {
    rest();
    const auto publishing = client->holdNext(u"publish"_s);
    share(u"Left"_s);
    ASSERT_TRUE(waitUntil([&] { return client->calls().last().startsWith(u"publish"_s); }));
    useAnotherProgram(!isHere);
    publishing.fail(media::MediaError("timed out"));
    EXPECT_TRUE(driver.shows(problem));
    EXPECT_EQ(Toasts::instance().isVisible(), isHere) << "it waits for him";
    hideAppToast();
  }
}

TEST_F(ScreenShareTest, SaysThatTheWindowWasClosedBeforeAnybodySawIt) {
  const auto closing = client->room->events().listen([this](const media::RoomEvent& event) {
    if (!std::holds_alternative<media::event::LocalTrackPublished>(event)) return;
    const auto& shared = client->room->localParticipant().publications.back();
    std::static_pointer_cast<media::FakeLocalTrack>(shared.track)->endCapture();
  });
  share(u"Left"_s);
  EXPECT_TRUE(driver.shows(u"What you were sharing was closed, so sharing has ended."_s));
  EXPECT_TRUE(driver.shows(u"Not sharing"_s));
}

TEST_F(ScreenShareTest, TheDesktopAsksInPlaceOfThePicker) {
  const auto question = std::make_shared<Question>();
  client->chooser = question;
  driver.click(u"Not sharing"_s);
  ASSERT_TRUE(driver.shows(u"Your desktop is asking"_s));
  keepPicture(u"desktop"_s);
  question->answer.fail(media::MediaError("silent", media::MediaProblem::noAnswer));
  EXPECT_TRUE(driver.shows(u"The desktop did not answer. Please try again."_s));
  driver.click(u"Retry"_s);
  ASSERT_EQ(question->asked, 2);
  driver.click(u"Cancel"_s);
  EXPECT_TRUE(driver.shows(u"You chose nothing, so nothing is shared."_s));
  EXPECT_TRUE(question->answer.done()) << "the question is taken back";
  EXPECT_FALSE(hasOpened());

  rest();
  driver.click(u"Not sharing"_s);
  ASSERT_TRUE(waitUntil([&] { return question->asked == 3; }));
  question->answer.complete(ScreenSource{.id = u"desktop:1"_s});
  EXPECT_TRUE(isSharing(u"desktop:1"_s));
}

}  // namespace
}  // namespace ui
