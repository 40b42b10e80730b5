// A service that has meetings: the lists and the pages of Ana, who is signed in.
#pragma once

#include "providers/account/account_service.h"
#include "providers/app/app_router.h"

namespace meetings_test {

using namespace Qt::StringLiterals;
using fake_service::FakeSender;
using kit::Json;

class Meetings : public account_test::Account {
 protected:
  // A meeting of Ana's that begins so many minutes from now.
  Json meeting(const std::string& id, int minutes, const char* status = "SCHEDULED") const {
    return {{"id", 1},
            {"meetingUuid", id},
            {"title", "Meeting " + id},
            {"hostUserId", 1},
            {"hostUsername", "ana"},
            {"meetingStatus", status},
            {"scheduledStartTime", at(minutes)},
            {"scheduledEndTime", at(minutes + 60)}};
  }
  std::string at(int minutes) const {
    const auto time = clock->now().toDateTime().toUTC().addSecs(60 * minutes);
    return time.toString(Qt::ISODate).toStdString();
  }

  Json latest(int limit) const {
    Json some = Json::array();
    for (const auto& one : past)
      if (int(some.size()) < limit) some += one;
    return some;
  }

  core::HttpResponse answerTo(const core::HttpRequest& call) override {
    if (broken.contains(call.path)) return FakeSender::json(500, Json::object());
    if (call.path == u"/auth/login") {
      auto session = account_test::sessionJson(u"ana"_s);
      session["data"]["user"]["personalMeetingId"] = "1234567890123456";
      return FakeSender::json(200, session);
    }
    if (call.path == u"/meetings/host/my-meetings")
      return FakeSender::json(200, {{"meetings", meetings}});
    if (call.path == u"/meetings/previous-sessions")
      return FakeSender::json(200, {{"meetings", latest(call.query.value(0).second.toInt())}});
    if (answers.contains(call.path)) return FakeSender::json(200, answers[call.path]);
    for (auto& one : meetings) {
      const QString path = u"/meetings/"_s + QString::fromStdString(one["meetingUuid"]);
      if (call.path == path + u"/start"_s) one["meetingStatus"] = "STARTED";
      if (call.path == path + u"/end"_s) one["meetingStatus"] = "ENDED";
      if (call.path == path && call.method == "DELETE") {
        meetings.erase(std::ranges::find(meetings, one));
        return FakeSender::json(200, Json::object());
      }
      if (call.path == path || call.path == path + u"/start"_s || call.path == path + u"/end"_s)
        return FakeSender::json(200, {{"meeting", one}});
    }
    if (call.path.startsWith(u"/meetings/") && call.path.count(u'/') == 2)
      return FakeSender::json(404, Json::object());
    return Account::answerTo(call);
  }

  void open(const QString& location) {
    start();
    signIn(u"ana"_s);
    router = container.read(providers::appRouterProvider);
    router->go(location);
  }

  Json meetings = Json::array();
  Json past = Json::array();
  QSet<QString> broken;          // paths that fail
  QHash<QString, Json> answers;  // of other paths
  std::shared_ptr<router::Router> router;
};

}  // namespace meetings_test
