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

}  // namespace
}  // namespace providers
