// A meeting without a network: the service answers as the test says, the media client is a fake and
// time stands still. Everything else is the program's own.
//
//   TEST_F(Meeting, CanBeJoined) {
//     join();
//     client->room->join({.identity = u"ann"_s});
//     EXPECT_EQ(state().participants().size(), 2u);
//   }
#pragma once

#include "fake_service/fake_sender.h"
#include "media/testing/fake_media.h"
#include "providers/room_session/room_notifier.h"
#include "testing/room_end.h"
#include "testing/testing.h"

namespace testing_kit {

class Meeting : public testing::Test {
 protected:
  // More parts of the program can be the test's own.
  explicit Meeting(std::vector<kit::Override> own = {});
  ~Meeting() override;

  void join(const QString& meeting = QStringLiteral("m1"), bool takeover = false);
  providers::RoomState state() const { return container.read(providers::roomNotifierProvider); }

  // So many others come, called "Person 1" and so on, each with a microphone and a camera.
  void receive(int others) const;

  // How many calls of the media client begin so ("publish").
  int called(const QString& call) const;
  // Lets everything happen that follows from what has happened.
  void settle() const;
  void pass(kit::Duration time) const;
  // Second by second, as it happens to people.
  void wait(std::chrono::seconds time) const;

  // How the service answers whoever wants to enter: with these facts, or with a refusal.
  kit::Json token{{"wsUrl", "ws://media"},    {"roomName", "room"},  {"participantId", "me"},
                  {"participantName", "Ada"}, {"chatToken", "chat"}, {"chatParticipantId", "u:1"}};
  std::optional<core::HttpResponse> refusal;

  std::shared_ptr<kit::ManualClock> clock = std::make_shared<kit::ManualClock>();
  std::shared_ptr<fake_service::FakeSender> service = std::make_shared<fake_service::FakeSender>();
  std::shared_ptr<media::FakeMediaClient> client = std::make_shared<media::FakeMediaClient>();
  kit::Container container;
  kit::Subscription open = container.keep(providers::roomNotifierProvider);
  std::shared_ptr<providers::RoomNotifier> session =
      container.holder(providers::roomNotifierProvider);

 private:
  // Cameras go on while time passes.
  kit::Timer filming_ =
      clock->every(std::chrono::seconds(1), [client = client] { client->film(); });

  std::vector<kit::Override> with(std::vector<kit::Override> own) const;
  core::HttpResponse answer(const core::HttpRequest& call) const;
};

}  // namespace testing_kit
