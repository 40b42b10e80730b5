// An open page of a meeting. Its screen notes what it is asked and answers as the test says.
#pragma once

#include "providers/app/app_router.h"
#include "providers/devices/local_media_control.h"
#include "providers/joining/pre_meeting_preferences.h"
#include "providers/joining/room_guards.h"
#include "providers/joining/room_values.h"
#include "providers/room_page/room_page.h"
#include "providers/room_session/meeting.h"
#include "providers/room_view/room_view.h"
#include "services/notifications/notifications.h"
#include "services/sounds/audio_player.h"
#include "testing/meeting.h"

namespace room_page_test {

using namespace providers;
using namespace Qt::StringLiterals;
using namespace std::chrono_literals;
using fake_service::FakeSender;
using kit::Json;
using testing_kit::await;

struct Screen : RoomScreen {
  QStringList toasts;
  QList<RoomNotice> notices;
  QStringList told;
  QStringList asked;
  // What the user answers; a question without an answer stays open.
  std::optional<std::optional<HostLeaveAction>> hostAction;
  std::optional<bool> sure;
  std::optional<std::optional<QString>> passcode;
  std::function<void()> meanwhile;  // while the user thinks
  bool goesAway = false;            // and leaves the page in place of an answer
  bool isSmall = false;             // the window

  void refresh() override {}
  // What is shown already is not shown twice.
  void showToast(const QString& text, std::chrono::milliseconds) override {
    if (toasts.isEmpty() || toasts.last() != text) toasts += text;
  }
  void queueToast(const QString& text, std::chrono::milliseconds, const QString&) override {
    toasts += text;
  }
  void showNotice(RoomNotice notice) override { notices += std::move(notice); }
  void reviewNotices() override {
    notices.removeIf([](const RoomNotice& notice) { return notice.holds && !notice.holds(); });
  }
  void showMessage(const QString& title, const QString&) override { told += title; }
  kit::Task<std::optional<HostLeaveAction>> chooseHostLeave() override {
    return answer(u"host menu"_s, hostAction);
  }
  kit::Task<bool> confirmLeave() override { return answer(u"leave?"_s, sure); }
  kit::Task<bool> confirmUnsavedBoard() override { return answer(u"unsaved board?"_s, sure); }
  kit::Task<std::optional<bool>> confirmTakeover(QString text) override {
    return answer(text, goesAway ? std::optional<std::optional<bool>>(std::in_place)
                        : sure   ? std::optional(sure)
                                 : std::nullopt);
  }
  kit::Task<std::optional<QString>> askPasscode() override {
    return answer(u"passcode"_s,
                  goesAway ? std::optional<std::optional<QString>>(std::in_place) : passcode);
  }
  bool closeCover() override { return false; }
  kit::Task<> leaveMiniWindow() override {
    isSmall = false;
    co_return;
  }

 private:
  template <typename T>
  kit::Task<T> answer(QString question, const std::optional<T>& given) {
    asked += question;
    if (meanwhile) meanwhile();
    if (given) co_return *given;
    const kit::Completer<T> never;
    co_return co_await never;
  }
};

// A player that is silent.
struct Silence : services::AudioPlayer {
  static inline int played = 0;  // by all of them
  kit::Task<> load(QString) override { co_return; }
  void setLooping(bool) override {}
  kit::Task<> play() override {
    ++played;
    co_return;
  }
  void stop() override {}
};

// Notes what the desktop is asked to show.
struct Notifications : services::LocalNotifications {
  QStringList shown;
  void show(int, const QString&, const QString&, const QString& body) override { shown += body; }
  void cancel(int) override { shown.clear(); }
};

// Another program has the keyboard, or this one.
struct Attention : services::ChatNotificationService {
  bool isHere = true;
  bool appHasFocus() const override { return isHere; }
};

// Everything around the program works, and its sounds are silent.
inline std::vector<kit::Override> calmWorld() {
  using namespace services;
  return {
      kit::overrideWith(localNotificationsProvider,
                        [](kit::Ref) -> std::shared_ptr<LocalNotifications> {
                          return std::make_shared<Notifications>();
                        }),
      kit::overrideWith(chatNotificationServiceProvider,
                        [](kit::Ref) -> std::shared_ptr<ChatNotificationService> {
                          return std::make_shared<Attention>();
                        }),
      kit::overrideWith(
          makeAudioPlayerProvider,
          [](kit::Ref) { return MakeAudioPlayer([] { return std::make_shared<Silence>(); }); }),
      kit::overrideWith(connectivityProvider,
                        [](kit::Ref) -> std::shared_ptr<ConnectivityMonitor> {
                          return std::make_shared<room_test::Network>();
                        }),
      kit::overrideWith(
          reachabilityServiceProvider, [](kit::Ref) -> std::shared_ptr<ReachabilityService> {
            return std::make_shared<room_test::Reachability>(std::make_shared<kit::ManualClock>());
          })};
}

// What the service says of the meeting while it is on.
inline Json runningMeeting(const Json& more = Json::object()) {
  Json meeting{{"id", 1},         {"meetingUuid", "m1"},   {"title", "Stand-up"},
               {"hostUserId", 1}, {"hostUsername", "ada"}, {"meetingStatus", "STARTED"}};
  meeting.update(more);
  return meeting;
}

class Page : public testing_kit::Meeting {
 protected:
  Page() : testing_kit::Meeting(calmWorld()) {}

  void enter() {
    container.read(appRouterProvider)->go(u"/room/m1"_s);
    page = std::make_unique<RoomPage>(container, screen, u"m1"_s);
    settle();
  }
  QString location() const { return container.read(appRouterProvider)->location(); }
  bool hasLeft() const { return container.holder(roomReentryGuardProvider)->isLeft(u"m1"_s); }
  RoomReconnectPhase reconnecting() const {
    return container.read(roomReconnectControllerProvider).phase;
  }
  void refuse(int status, const Json& body) { refusal = FakeSender::json(status, body); }
  void meetingEvent(data::WsEventType type, Json details) {
    page->events.meetingEvent({.type = type, .data = Json{{"eventData", std::move(details)}}});
    settle();
  }
  void participantEvent(data::WsEventType type, Json data) {
    page->events.participantEvent({.type = type, .data = std::move(data)});
    settle();
  }

  Screen screen;
  std::unique_ptr<RoomPage> page;
};

}  // namespace room_page_test
