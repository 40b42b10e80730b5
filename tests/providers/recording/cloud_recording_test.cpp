#include "providers/recording/cloud_recording.h"

#include "providers/signals/recording_transition.h"
#include "testing/meeting.h"

using namespace Qt::StringLiterals;
using fake_service::FakeSender;
using kit::Json;

namespace providers {
namespace {

class CloudRecording : public testing_kit::Meeting {
 protected:
  QString change(bool record) {
    return testing_kit::await(changeCloudRecording(container, u"m1"_s, record));
  }
  bool signIsOn() const { return container.read(recordingUiActiveProvider); }
};

TEST_F(CloudRecording, ShowsAtOnceAndIsTakenBackWhenRefused) {
  token["host"] = true;
  join();
  service->answer = [this](const core::HttpRequest&) {
    EXPECT_TRUE(signIsOn());
    return FakeSender::json(200, {{"recording", {{"id", 1}}}});
  };
  EXPECT_EQ(change(true), QString());
  EXPECT_TRUE(signIsOn());

  const auto sent = service->calls.size();
  EXPECT_EQ(change(true), QString());
  EXPECT_EQ(service->calls.size(), sent) << "it is under way already";
  client->room->record(true);
  client->room->record(false);
  EXPECT_FALSE(signIsOn());

  service->answer = [](const core::HttpRequest&) {
    return FakeSender::json(403, {{"message", "Ask the host"}});
  };
  EXPECT_THAT(change(true).toStdString(), testing::HasSubstr("Ask the host"));
  EXPECT_FALSE(signIsOn());
  EXPECT_FALSE(container.read(recordingBusyProvider));
}

TEST_F(CloudRecording, GoesOnAlsoWhenTheMediaRoomNeverTellsOfIt) {
  token["host"] = true;
  join();
  bool isRunning = false;
  Json recording{{"id", 1}, {"status", "RECORDING"}};
  service->answer = [&](const core::HttpRequest& call) {
    if (call.method == "GET") return FakeSender::json(200, {{"recordings", {recording}}});
    const bool isRefused = call.path.endsWith(u"/start") && std::exchange(isRunning, true);
    return FakeSender::json(isRefused ? 409 : 200, {{"recording", recording}});
  };
  EXPECT_EQ(change(true), QString());
  pass(std::chrono::seconds(31));
  EXPECT_FALSE(signIsOn());
  for (int i = 0; i < 2; ++i) {
    EXPECT_EQ(change(true), QString()) << "it runs already";
    EXPECT_TRUE(signIsOn());
    EXPECT_FALSE(container.read(recordingBusyProvider)) << "it can be stopped";
    pass(std::chrono::seconds(31));
  }
  EXPECT_EQ(service->count(u"/meetings/m1/livekit/recording/stop"_s), 0);
  EXPECT_EQ(change(false), QString());
  EXPECT_EQ(service->count(u"/meetings/m1/livekit/recording/stop"_s), 1);
  EXPECT_FALSE(signIsOn());
  EXPECT_FALSE(container.read(recordingBusyProvider));

  EXPECT_EQ(change(true), QString());
  const auto answer = std::exchange(service->answer, [](const core::HttpRequest&) {
    return FakeSender::json(500, Json::object());
  });
  EXPECT_FALSE(change(false).isEmpty());
  pass(std::chrono::seconds(31));
  EXPECT_TRUE(signIsOn()) << "nobody has said that it ended";
  service->answer = answer;
  recording["status"] = "COMPLETED";
  pass(std::chrono::seconds(31));
  EXPECT_FALSE(signIsOn()) << "somebody else has ended it";
}

TEST_F(CloudRecording, IsNothingToTheNextMeeting) {
  token["host"] = true;
  join();
  const QString records = u"/meetings/m1/livekit/recording"_s;
  service->answer = [](const core::HttpRequest& call) {
    const Json recording{{"id", 1}, {"status", "RECORDING"}};
    return FakeSender::json(call.method == "GET" ? 200 : 409, {{"recordings", {recording}}});
  };
  EXPECT_EQ(change(true), QString());
  EXPECT_TRUE(signIsOn());
  const auto asked = service->count(records);
  EXPECT_GT(asked, 0);
  testing_kit::await(session->disconnect());
  EXPECT_FALSE(signIsOn());
  pass(std::chrono::seconds(31));
  EXPECT_EQ(service->count(records), asked);
}

TEST_F(CloudRecording, IsNotBelievedInForWhatAFailedStartOrACrashHasLeft) {
  token["host"] = true;
  join();
  for (const int status : {500, 409}) {
    service->answer = [&](const core::HttpRequest& call) {
      if (call.method != "GET") return FakeSender::json(status, {{"message", "No"}});
      Json left{{"id", 1}, {"status", "STARTING"}};
      if (status == 409) left["sessionId"] = 7;
      return FakeSender::json(
          200, {{"recordings", Json::array({left})}, {"sessions", Json::array({Json{{"id", 7}}})}});
    };
    EXPECT_FALSE(change(true).isEmpty()) << status;
    EXPECT_FALSE(signIsOn()) << status;
  }
}

}  // namespace
}  // namespace providers
