// A meeting's door: the service knows one meeting, everything else is the program's own.
#pragma once

#include "providers/account/account_service.h"
#include "providers/app/app_router.h"
#include "testing/meeting.h"

using namespace Qt::StringLiterals;

class Door : public testing_kit::Meeting {
 protected:
  using Json = kit::Json;
  using FakeSender = fake_service::FakeSender;

  explicit Door(std::vector<kit::Override> own = {}) : testing_kit::Meeting(std::move(own)) {
    service->answer = [this](const core::HttpRequest& call) { return answerTo(call); };
    router = container.read(providers::appRouterProvider);
    testing_kit::waitUntil([this] {
      const auto account = container.read(providers::authNotifierProvider);
      return !account.isInitial() && !account.isLoading();
    });
  }

  virtual core::HttpResponse answerTo(const core::HttpRequest& call) {
    if (call.path == u"/auth/login")
      return FakeSender::json(200, account_test::sessionJson(u"ana"_s));
    if (call.path.endsWith(u"/joinability")) return FakeSender::json(200, joinability);
    if (call.path.endsWith(u"/verify-passcode")) {
      const auto typed = kit::textMember(std::get<Json>(call.body), "meetingPassword");
      return FakeSender::json(!rightPasscode || typed == rightPasscode ? passcodeStatus : 403,
                              Json::object());
    }
    if (call.path == u"/meetings/public/m1" || call.path == u"/meetings/m1/start")
      return FakeSender::json(lookupStatus, {{"meeting", meeting}});
    if (call.path.startsWith(u"/meetings/public/")) return FakeSender::json(404, Json::object());
    return FakeSender::json(200, Json::object());
  }

  // As the user with the id 1.
  void signIn() {
    testing_kit::await(
        container.holder(providers::authNotifierProvider)->login(u"ana"_s, u"secret"_s));
  }
  QString location() const { return router->location(); }

  Json meeting{{"id", 1},
               {"meetingUuid", "m1"},
               {"title", "Stand-up"},
               {"hostUserId", 1},
               {"hostUsername", "ana"},
               {"meetingStatus", "STARTED"},
               {"scheduledStartTime", "2026-01-05T09:00:00Z"}};
  Json joinability{{"canJoin", true}};
  int lookupStatus = 200;
  int passcodeStatus = 200;
  std::optional<QString> rightPasscode;
  std::shared_ptr<router::Router> router;
};
