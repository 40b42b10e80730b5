#include <private/qinputmethod_p.h>
#include <qpa/qplatforminputcontext.h>
#include <QClipboard>
#include <QGuiApplication>
#include <QScopeGuard>
#include <QStyleHints>

#include "fake_service/open_channel.h"
#include "l10n/localization.h"
#include "media/testing/fake_media.h"
#include "providers/account/account_service.h"
#include "providers/app/app_router.h"
#include "providers/app/link_intake.h"
#include "providers/app/ring_provider.h"
#include "providers/app/server_config_provider.h"
#include "providers/meetings/meeting_list.h"
#include "providers/recording/local_recording_controller.h"
#include "providers/room_view/room_view.h"
#include "services/media/media_client_provider.h"
#include "ui/pages/auth/page_driver.h"
#include "ui/pages/shell/text_input_habits.h"
#include "ui/widgets/modals.h"
#include "ui/widgets/toasts.h"
#include "ui/widgets/unsaved.h"

using namespace testing_kit;
using fake_service::FakeSender;
using namespace Qt::StringLiterals;
using core::SessionEndedReason;

namespace {

class Window : public PageDriver {
 public:
  explicit Window(kit::Container& container, QSize size = {1280, 800})
      : PageDriver(container, size, u"ShellTest/FrameWindow"_s) {}
};

class Shell : public account_test::Account {
 protected:
  using Json = kit::Json;

  Shell()
      : Account({kit::overrideWith(services::mediaClientProvider,
                                   [](kit::Ref) -> std::shared_ptr<media::MediaClient> {
                                     return std::make_shared<media::FakeMediaClient>();
                                   })}) {}

  core::HttpResponse answerTo(const core::HttpRequest& call) override {
    if (call.path == u"/public/config") return FakeSender::json(200, config);
    if (call.path == u"/meetings/host/my-meetings")
      return FakeSender::json(200, {{"meetings", meetings}});
    if (call.path == u"/auth/login") {
      auto session = account_test::sessionJson(u"ana"_s);
      session["data"]["user"]["role"] = role;
      return FakeSender::json(200, session);
    }
    return Account::answerTo(call);
  }
  void enter() {
    start();
    signIn(u"ana"_s);
    container.read(providers::appRouterProvider)->go(u"/home"_s);
  }
  QString location() { return container.read(providers::appRouterProvider)->location(); }
  void revoke(SessionEndedReason reason) {
    container.set(core::sessionEndedReasonProvider, reason);
    container.set(core::sessionRevokedProvider, true);
  }

  std::string role = "USER";
  Json config = Json::object();
  Json meetings = Json::array();
};

TEST_F(Shell, HostManagementIsForAdministrators) {
  for (const auto& [itsRole, isAdmin] : {std::pair("USER", false), std::pair("admin", true)}) {
    role = itsRole;
    enter();
    const Window window(container);
    for (const QString& item : {u"Home"_s, u"Meetings"_s, u"Reports"_s, u"Settings"_s})
      EXPECT_TRUE(window.shows(item)) << item.toStdString();
    EXPECT_EQ(window.find(u"Host Management"_s) != nullptr, isAdmin) << itsRole;
    EXPECT_FALSE(window.find(u"Plan Subscription"_s));
  }
}

TEST_F(Shell, MeetingsAreAskedForOnTheWayToThemButNotAllTheTime) {
  enter();
  const Window window(container);
  const auto router = container.read(providers::appRouterProvider);
  const auto asked = [this] {
    return std::ranges::count(service->calls, u"/meetings/host/my-meetings"_s,
                              &core::HttpRequest::path);
  };
  for (const int branch : {2, 1, 0, 1, 0}) router->goBranch(branch);
  EXPECT_TRUE(waitUntil([&] { return asked() > 0; }));
  deliverEvents();
  EXPECT_EQ(asked(), 1);
}

// Days pass under a program that nobody touches.
TEST_F(Shell, MeetingsAreReadAgainWheneverTheyMayHaveChanged) {
  using namespace std::chrono_literals;
  clock = std::make_shared<kit::ManualClock>(kit::Instant::local(2026, 1, 5, 23, 30));
  const kit::Instant start = clock->now() + 7min;
  meetings += {{"id", 1},
               {"meetingUuid", "m1"},
               {"title", "Stand-up"},
               {"hostUserId", 1},
               {"hostUsername", "ana"},
               {"meetingStatus", "SCHEDULED"},
               {"scheduledStartTime", start.toUtc().toIso8601().toStdString()},
               {"scheduledEndTime", (start + 6h).toUtc().toIso8601().toStdString()}};
  std::optional<fake_service::StompServer> server(std::in_place);
  server->version = u"1.0"_s;  // which knows no heart-beats: they would be late
  const fake_service::ChannelAddress address(*server);
  enter();
  const Window window(container);
  container.read(providers::meetingListNotifierProvider);  // as the pages do
  container.holder(providers::webSocketNotifierProvider)->connect().detach();
  ASSERT_TRUE(waitUntil(
      [&] { return container.read(providers::webSocketNotifierProvider).isConnected(); }));
  const auto asked = [this] { return service->count(u"/meetings/host/my-meetings"_s); };
  rest();
  ASSERT_EQ(asked(), 1) << "the first connection brings nothing new";
  const struct {
    const char* what;
    std::function<void()> happens;
  } steps[] = {
      {"some minutes have passed", [&] { clock->advance(5min); }},
      {"one of them begins", [&] { clock->advance(2min); }},
      {"the line is there again",
       [&] {
         clock->advance(1min);
         const auto isOpen = [this] {
           return container.read(providers::webSocketNotifierProvider).isConnected();
         };
         const auto port = server->port();
         server.reset();
         ASSERT_TRUE(waitUntil([&] { return !isOpen(); }));
         server.emplace(port);
         server->version = u"1.0"_s;
         ASSERT_TRUE(waitUntil([&] { return clock->advance(1s), isOpen(); }));
       }},
  };
  for (const auto& step : steps) {
    SCOPED_TRACE(step.what);
    const int earlier = asked();
    step.happens();
    EXPECT_TRUE(waitUntil([&] { return asked() > earlier; }));
  }
  container.read(providers::appRouterProvider)->goBranch(2);
  const int earlier = asked();
  clock->advance(1h);
  rest();
  EXPECT_EQ(asked(), earlier) << "nobody sees them at midnight";
}

// Whatever shows times follows it, as it follows the language.
TEST_F(Shell, AJourneyToAnotherTimeZoneIsTold) {
  start();
  const Window window(container);
  int changes = 0;
  const auto& localization = l10n::Localization::instance();
  const auto connection =
      QObject::connect(&localization, &l10n::Localization::changed, [&] { ++changes; });
  const QByteArray home = qgetenv("TZ");
  for (const QByteArray& zone : {QByteArray("Asia/Tokyo"), QByteArray("Asia/Tokyo"), home}) {
    qputenv("TZ", zone);
    clock->advance(std::chrono::minutes(1));
  }
  EXPECT_EQ(changes, 2);
  QObject::disconnect(connection);
}

// The meeting may be left by then, and what else happens must not take the place away.
TEST_F(Shell, WhereARecordingIsIsToldOnAnyPage) {
  enter();
  Window window(container);
  const QString path = u"/home/ana/Videos/Palvora/Stand-up 2026-01-05 09.00.00.mp4"_s;
  container.set(providers::pipModeProvider, true);
  container.set(providers::endedLocalRecordingProvider, {{path, true}});
  deliverEvents();
  EXPECT_FALSE(ui::Toasts::instance().isVisible()) << "the small window has no room";
  container.set(providers::pipModeProvider, false);
  EXPECT_TRUE(
      window.shows(u"Recording saved: %1\nA part of the recording is missing."_s.arg(path)));
  window.click(u"Copy"_s);
  EXPECT_TRUE(waitUntil([&] { return QGuiApplication::clipboard()->text() == path; }));
  EXPECT_FALSE(ui::Toasts::instance().isVisible());
  container.set(providers::endedLocalRecordingProvider, {{}});
  EXPECT_TRUE(window.shows(u"Couldn't record on this device."_s));

  // Whoever believes that it runs is told at once.
  container.set(providers::pipModeProvider, true);
  container.set(providers::endedLocalRecordingProvider,
                {{.path = path,
                  .isPartial = true,
                  .isDiskFull = true,
                  .end = providers::LocalRecordingController::End::failed}});
  EXPECT_TRUE(window.shows(u"The recording has stopped"_s));
  EXPECT_TRUE(window.shows(u"There is no room left on the disk.\nRecording saved: %1"_s.arg(path)));
  ui::Modals::instance().leavePage();
  window.type(u"Who types goes on "_s);
  window.press(Qt::Key_Return);
  rest();
  window.click(u"Close"_s);
  EXPECT_TRUE(waitUntil([&] { return !window.find(u"The recording has stopped"_s); }));
}

TEST_F(Shell, SigningOutIsAskedForFirst) {
  enter();
  Window window(container);
  ASSERT_TRUE(window.shows(u"Reports"_s));
  const QString initials = state().user()->initials();
  window.click(initials);
  window.click(u"Logout"_s);
  window.click(u"Cancel"_s);
  ASSERT_TRUE(waitUntil([&] { return !window.find(u"Cancel"_s); }));
  EXPECT_TRUE(state().isAuthenticated());

  ui::Toasts::instance().showInTurn(u"Not sent: half a word"_s, 15'000);
  window.click(initials);
  window.click(u"Logout"_s);
  ASSERT_TRUE(window.shows(u"Cancel"_s));
  rest();
  window.press(Qt::Key_Tab);  // The keyboard starts on the harmless button.
  window.press(Qt::Key_Return);
  EXPECT_TRUE(waitUntil([&] { return location() == u"/login"_s; }));
  EXPECT_FALSE(ui::Toasts::instance().isVisible()) << "others read it here";
}

TEST_F(Shell, TwoRevocationsGiveOneDialogThatOnlyItsButtonCloses) {
  enter();
  Window window(container);
  ASSERT_TRUE(window.shows(u"Reports"_s));
  revoke(SessionEndedReason::accountDisabled);
  revoke(SessionEndedReason::accountDisabled);
  ASSERT_TRUE(window.shows(u"Account deactivated"_s));
  rest();
  window.type(u"Who types goes on "_s);
  window.press(Qt::Key_Return);
  window.press(Qt::Key_Escape);
  testing_kit::clickAt(window.window(), {5, 5});
  rest();
  EXPECT_TRUE(state().isAuthenticated());

  window.press(Qt::Key_Tab);
  window.press(Qt::Key_Return);
  EXPECT_TRUE(waitUntil([&] { return location() == u"/login"_s; }));
  EXPECT_TRUE(waitUntil([&] { return !window.find(u"Account deactivated"_s); }));
  EXPECT_FALSE(container.read(core::sessionRevokedProvider));
}

TEST_F(Shell, ARevocationBeforeTheFirstPageIsTold) {
  enter();
  revoke(SessionEndedReason::tokenUnusable);
  const Window window(container);
  EXPECT_TRUE(window.shows(u"Signed out"_s));
}

TEST_F(Shell, ADialogClosesUnansweredWithItsPage) {
  enter();
  Window window(container);
  ASSERT_TRUE(window.shows(u"Reports"_s));
  const auto router = container.read(providers::appRouterProvider);
  // A branch of the shell, a page above it, and back.
  const std::function<void()> ways[] = {
      [&] { router->go(u"/meetings"_s); },
      [&] { router->push(u"/profile/delete-account"_s).detach(); }, [&] { router->pop(); }};
  for (const auto& leave : ways) {
    auto answer = ui::showAppConfirm(u"Sure?"_s, {}, u"Yes"_s);
    ASSERT_TRUE(window.shows(u"Sure?"_s));
    leave();
    ASSERT_TRUE(waitUntil([&] { return answer.isFinished(); }));
    EXPECT_EQ(answer.result(), std::nullopt);
    EXPECT_TRUE(waitUntil([&] { return !window.find(u"Sure?"_s); }));
  }
}

TEST_F(Shell, DialogsOfTheLastUserGoWithHim) {
  enter();
  Window window(container);
  ASSERT_TRUE(window.shows(u"Reports"_s));
  for (const auto owner : {ui::ModalOwner::Page, ui::ModalOwner::Account}) {
    ui::showAppTextInput({.title = u"Still here?"_s, .owner = owner});
    ASSERT_TRUE(window.shows(u"Still here?"_s));
    await(account()->logout());
    EXPECT_TRUE(waitUntil([&] { return !window.find(u"Still here?"_s); }));
    signIn(u"ana"_s);
  }
}

TEST_F(Shell, WhoIsSignedOutByTheServiceFindsHisTextAgain) {
  enter();
  Window window(container);
  ASSERT_TRUE(window.shows(u"Reports"_s));
  ui::showAppTextInput({.title = u"Still here?"_s, .owner = ui::ModalOwner::Account});
  ASSERT_TRUE(window.shows(u"Still here?"_s));
  rest();
  window.type(u"Ada"_s);
  revoke(SessionEndedReason::tokenUnusable);
  ASSERT_TRUE(window.shows(u"Signed out"_s));
  rest();
  window.click(u"OK"_s);
  ASSERT_TRUE(waitUntil([&] { return location() == u"/login"_s && !window.find(u"OK"_s); }));
  for (const auto key : {Qt::Key_A, Qt::Key_C})
    QTest::keyClick(&window.window(), key, Qt::ControlModifier);
  EXPECT_EQ(QGuiApplication::clipboard()->text(), u"Ada"_s);
  signIn(u"ben"_s);
  EXPECT_TRUE(waitUntil([&] { return !window.find(u"Still here?"_s); }));
}

// As Escape does.
// Somebody who calls from another program.
class Caller {
 public:
  bool reaches(kit::Container& container) {
    fake_service::openChannel(container, server_);
    return waitUntil([&] { return server_.subscriptions().contains(queue_); });
  }

  void ring() {
    server_.publish(queue_, uR"({"event": "RING_START", "ringId": "r1", "publicJoinId": "j1"})"_s);
  }

 private:
  const QString queue_ = u"/user/queue/ring"_s;
  fake_service::StompServer server_;
  const fake_service::ChannelAddress address_{server_};  // the program may be the first to connect
};

TEST_F(Shell, WhateverLeadsAwayFromTypedTextAsksFirst) {
  Caller caller;
  enter();
  Window window(container);
  ASSERT_TRUE(window.shows(u"Reports"_s));
  ASSERT_TRUE(caller.reaches(container));
  int links = 0;
  const struct {
    const char* name;
    std::function<void()> lead;
    std::function<bool()> isAway;
  } roads[] = {{"a link",
                [&] {
                  container.read(providers::linkIntakeProvider)
                      ->handle(u"mondara://join/482913?mail=%1"_s.arg(++links));
                },
                [&] { return location().startsWith(u"/join/"_s); }},
               {"a call",
                [&] {
                  if (!container.read(providers::ringProvider)) caller.ring();
                  window.click(u"Accept"_s);
                },
                // Until then the caller is told nothing, and it rings on.
                [&] {
                  return service->count(u"/meetings/rings/r1/accept"_s) > 0 &&
                         location() == u"/room/j1/preview"_s;
                }},
               {"the window's cross", [&] { window.window().close(); },
                [&] { return !window.window().isVisible(); }}};
  for (const auto& [name, lead, isAway] : roads) {
    SCOPED_TRACE(name);
    auto answer = ui::showAppTextInput({.title = u"Name"_s, .label = u"Name"_s});
    ASSERT_TRUE(window.shows(u"Name"_s));
    rest();
    window.type(u"Ada"_s);
    lead();
    window.click(u"Keep editing"_s);
    ASSERT_TRUE(waitUntil([&] { return !window.find(u"Keep editing"_s); }));
    EXPECT_FALSE(isAway());
    EXPECT_TRUE(window.find(u"Ada"_s));
    // What is wanted last counts.
    roads[0].lead();
    ASSERT_TRUE(window.shows(u"Keep editing"_s));
    lead();
    rest();  // while the question before it fades
    window.click(u"Discard"_s);
    EXPECT_TRUE(waitUntil(isAway));
  }
}

TEST_F(Shell, WhoHasAcceptedACallGoesNowhereElseUntilItIsAnswered) {
  Caller caller;
  enter();
  Window window(container);
  ASSERT_TRUE(window.shows(u"Reports"_s));
  ASSERT_TRUE(caller.reaches(container));
  caller.ring();
  ASSERT_TRUE(window.shows(u"Incoming call"_s));
  rest();
  service->gate.emplace();
  service->gated = u"/accept"_s;
  window.click(u"Accept"_s);
  ASSERT_TRUE(waitUntil([&] { return !window.find(u"Incoming call"_s); }));
  const QString before = location();
  window.click(u"Reports"_s);
  EXPECT_EQ(location(), before);
  std::exchange(service->gate, std::nullopt)->complete();
  EXPECT_TRUE(waitUntil([&] { return location() == u"/room/j1/preview"_s; }));
}

TEST_F(Shell, WhatThePagesKeepIsAskedForWithTheWindowOnly) {
  enter();
  Window window(container);
  ASSERT_TRUE(window.shows(u"Reports"_s));
  ui::Unsaved chat(ui::Unsaved::theWindow);
  chat.setThere(true);
  container.read(providers::linkIntakeProvider)->handle(u"mondara://join/482913"_s);
  EXPECT_TRUE(waitUntil([&] { return location().startsWith(u"/join/"_s); }));
  window.window().close();
  EXPECT_TRUE(window.shows(u"Keep editing"_s));
  EXPECT_TRUE(window.window().isVisible());
}

TEST_F(Shell, TheKeyboardReturnsToWhereItWasBeforeADialog) {
  enter();
  Window window(container);
  ASSERT_TRUE(window.shows(u"Reports"_s));
  for (int i = 0; i < 10 && window.focusedText() != u"Reports"_s; ++i) window.press(Qt::Key_Tab);
  ASSERT_EQ(window.focusedText(), u"Reports"_s);
  ui::Modals::instance().confirm({{"title", u"Sure?"_s}}, {});
  ASSERT_TRUE(waitUntil([&] { return window.focusedText() != u"Reports"_s; }));
  rest();
  window.press(Qt::Key_Escape);
  EXPECT_TRUE(waitUntil([&] { return window.focusedText() == u"Reports"_s; }));
}

TEST_F(Shell, AClickBesideATextFieldTakesTheKeyboardOutOfIt) {
  start();
  container.read(providers::appRouterProvider)->go(u"/login"_s);
  Window window(container);
  EXPECT_EQ(window.window().title(), u"Palvora"_s);
  const auto typing = [&] {
    const auto* item = window.window().activeFocusItem();
    return item && item->inherits("QQuickTextInput");
  };
  ASSERT_TRUE(waitUntil(typing));
  const auto* field = window.window().activeFocusItem();
  const auto inside = field->mapToScene({30, 10}).toPoint();
  testing_kit::clickAt(window.window(), inside);
  EXPECT_TRUE(typing());
  testing_kit::clickAt(window.window(), {1200, 300});
  EXPECT_FALSE(typing());
  testing_kit::clickAt(window.window(), inside);
  EXPECT_EQ(window.window().activeFocusItem(), field);
}

TEST(TextInputHabits, TheCursorRestsWhenNobodyTypes) {
  const auto* style = QGuiApplication::styleHints();
  const int usual = style->cursorFlashTime();
  ASSERT_GT(usual, 0);
  {
    const ui::TextInputHabits habits(std::chrono::milliseconds(50));
    QQuickWindow window;
    EXPECT_TRUE(waitUntil([&] { return style->cursorFlashTime() == 0; }));
    QTest::keyClick(&window, Qt::Key_A);
    EXPECT_EQ(style->cursorFlashTime(), usual);
    EXPECT_TRUE(waitUntil([&] { return style->cursorFlashTime() == 0; }));
  }
  EXPECT_EQ(style->cursorFlashTime(), usual);
}

// An input method as people have it: it writes a word that it was told to complete, and once more
// when it comes to its own turn.
class Composing : public QPlatformInputContext {
 public:
  Composing() { told() = this; }
  ~Composing() override { told() = nullptr; }

  void compose(const QString& word) { tell(word_ = word, {}); }
  // By itself, for one when a candidate was chosen.
  void write(const QString& word) {
    word_.clear();
    tell({}, word);
    tell({}, {});
  }
  void commit() override {
    const QString word = std::exchange(word_, {});
    if (word.isEmpty()) return;
    tell({}, word);
    QMetaObject::invokeMethod(
        this,
        [word] {
          tell({}, {});
          tell({}, word);
        },
        Qt::QueuedConnection);
  }
  void invokeAction(QInputMethod::Action, int) override { commit(); }

 private:
  static QPlatformInputContext*& told() {
    return QInputMethodPrivate::get(QGuiApplication::inputMethod())->testContext;
  }
  static void tell(const QString& composed, const QString& written) {
    WindowDriver::compose(composed, written);
  }

  QString word_;
};

TEST_F(Shell, AWordThatIsInterruptedIsWrittenOnce) {
  start();
  container.read(providers::appRouterProvider)->go(u"/login"_s);
  Window window(container);
  const auto typing = [&] {
    const auto* item = window.window().activeFocusItem();
    return item && item->inherits("QQuickTextInput") && QGuiApplication::focusObject() == item;
  };
  ASSERT_TRUE(waitUntil(typing));
  auto* const field = window.window().activeFocusItem();
  window.press(Qt::Key_Tab);
  auto* const next = window.window().activeFocusItem();
  ASSERT_NE(next, field);

  const auto click = [&](QPointF place) { testing_kit::clickAt(window.window(), place.toPoint()); };
  const std::unique_ptr<QPointingDevice> screen(QTest::createTouchDevice());
  const auto tap = [&](QPointF place) {
    QTest::touchEvent(&window.window(), screen.get()).press(0, place.toPoint());
    QTest::touchEvent(&window.window(), screen.get()).release(0, place.toPoint());
  };
  const QPointF inNext = next->mapToScene({30, 10});
  const QPointF behindWord = field->mapToScene({200, 10});
  const std::pair<const char*, std::function<void()>> interruptions[] = {
      {"a click on the next field", [&] { click(inNext); }},
      {"a finger on the next field", [&] { tap(inNext); }},
      {"a click behind the word", [&] { click(behindWord); }},
      {"the program itself", [&] { next->forceActiveFocus(); }},
  };
  const QString word = u"स्ते"_s;
  Composing method;
  for (const auto& [what, interrupt] : interruptions) {
    for (auto* one : {next, field}) {
      one->setProperty("text", QString());
      one->forceActiveFocus();
    }
    method.compose(word);
    interrupt();
    EXPECT_EQ(field->property("text").toString(), word) << what;
    deliverEvents();
    EXPECT_EQ(field->property("text").toString(), word) << what;
    EXPECT_EQ(next->property("text").toString(), QString()) << what;
  }

  field->setProperty("text", QString());
  field->forceActiveFocus();
  method.compose(word);
  method.write(word);
  method.write(word);
  EXPECT_EQ(field->property("text").toString(), word + word) << "offered again, and chosen";
}

TEST_F(Shell, APressFindsAWordThatIsStillPutTogether) {
  auto* const style = QGuiApplication::styleHints();
  const auto usual = qScopeGuard([style, interval = style->mouseDoubleClickInterval()] {
    style->setMouseDoubleClickInterval(interval);
  });
  style->setMouseDoubleClickInterval(1);
  enter();
  Window window(container);
  Composing method;
  const auto answer = ui::showAppTextInput({.title = u"Name"_s, .label = u"Name"_s});
  ASSERT_TRUE(window.shows(u"Name"_s));
  rest();
  method.compose(u"न"_s);
  testing_kit::clickAt(window.window(), {3, 3});
  ASSERT_TRUE(window.shows(u"Keep editing"_s));
  rest();
  window.click(u"Keep editing"_s);
  rest();
  method.compose(u"म"_s);
  window.click(u"Save"_s);
  ASSERT_TRUE(waitUntil([&] { return answer.isFinished(); }));
  EXPECT_EQ(answer.result(), u"नम"_s);
}

class Updates : public Shell {
 protected:
  Updates() { QCoreApplication::setApplicationVersion(u"1.8.2+7"_s); }
  ~Updates() override { QCoreApplication::setApplicationVersion({}); }
  void policy(const char* latest, const char* oldest) {
    config = {
        {"appUpdate", {{"linux", {{"latestVersion", latest}, {"minSupportedVersion", oldest}}}}}};
  }
  void fetchAgain() { container.invalidate(providers::serverConfigProvider); }
};

TEST_F(Updates, AnOptionalOneIsOfferedOnceADay) {
  policy("1.9.0", "1.0.0");
  start();
  const QString title = u"Update available"_s;
  {
    Window window(container);
    window.click(u"Later"_s);
    EXPECT_TRUE(waitUntil([&] { return !window.find(title); }));
  }
  {
    const Window sameDay(container);
    rest();
    EXPECT_FALSE(sameDay.find(title));
  }
  clock->advance(std::chrono::hours(24));
  const Window nextDay(container);
  EXPECT_TRUE(nextDay.shows(title));
}

TEST_F(Updates, ARequiredOneCannotBePutOff) {
  policy("1.9.0", "1.9.0");
  start();
  Window window(container);
  ASSERT_TRUE(window.shows(u"Update required"_s));
  EXPECT_FALSE(window.find(u"Later"_s));
  window.press(Qt::Key_Escape);
  rest();
  EXPECT_TRUE(window.find(u"Update required"_s));
}

// Nobody is thrown out of a meeting by it.
TEST_F(Updates, OneThatIsRequiredSinceTodayWaitsForTheEndOfAMeeting) {
  start();
  const Window window(container);
  const auto router = container.read(providers::appRouterProvider);
  const QString title = u"Update required"_s;
  router->go(u"/room/m1"_s);
  policy("1.9.0", "1.9.0");
  fetchAgain();
  EXPECT_TRUE(waitUntil([&] { return service->count(u"/public/config"_s) == 2; }));
  rest();
  EXPECT_FALSE(window.find(title));
  router->go(u"/room/m1/waiting"_s);
  EXPECT_TRUE(window.shows(title));
  router->go(u"/room/m1"_s);  // he is let in
  EXPECT_TRUE(waitUntil([&] { return !window.find(title); }));
}

TEST_F(Updates, OneThatBecomesRequiredFollowsTheOptionalOne) {
  policy("1.9.0", "1.0.0");
  start();
  Window window(container);
  ASSERT_TRUE(window.shows(u"Update available"_s));
  policy("1.9.0", "1.9.0");
  fetchAgain();
  EXPECT_TRUE(waitUntil([&] { return service->count(u"/public/config"_s) == 2; }));
  window.click(u"Later"_s);
  EXPECT_TRUE(window.shows(u"Update required"_s));
}

}  // namespace
