#include "providers/recording/cloud_recording.h"

#include "providers/signals/recording_transition.h"
#include "testing/meeting.h"

using namespace Qt::StringLiterals;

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
    return fake_service::FakeSender::json(200, {{"recording", {{"id", 1}}}});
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
    return fake_service::FakeSender::json(403, {{"message", "Ask the host"}});
  };
  EXPECT_THAT(change(true).toStdString(), testing::HasSubstr("Ask the host"));
  EXPECT_FALSE(signIsOn());
  EXPECT_FALSE(container.read(recordingBusyProvider));
}

// The service would refuse the next try, as it believes that this one runs.
TEST_F(CloudRecording, AStartThatIsOverdueIsEndedAtTheService) {
  token["host"] = true;
  join();
  service->answer = [](const core::HttpRequest&) {
    return fake_service::FakeSender::json(200, {{"recording", {{"id", 1}}}});
  };
  for (const bool begins : {true, false}) {
    EXPECT_EQ(change(true), QString());
    if (begins) client->room->record(true);
    pass(std::chrono::seconds(31));
    EXPECT_EQ(service->count(u"/meetings/m1/livekit/recording/stop"_s), begins ? 0 : 1);
    EXPECT_EQ(signIsOn(), begins);
    client->room->record(false);
  }
}

}  // namespace
}  // namespace providers
