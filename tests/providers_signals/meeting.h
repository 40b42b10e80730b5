// A meeting without a network, in which everything around the room is the program's own.
#pragma once

#include "fake_service/fake_sender.h"
#include "media/testing/fake_media.h"
#include "providers/room_notifier.h"
#include "services/sounds/audio_player.h"
#include "testing/testing.h"

namespace signals_test {

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;
using fake_service::FakeSender;
using kit::Json;
using testing_kit::await;
using testing_kit::waitUntil;

// Notes what is played, and ends each sound at once.
struct Player : services::AudioPlayer {
  explicit Player(std::shared_ptr<QStringList> calls) : calls(std::move(calls)) {}
  kit::Task<> load(QString asset) override {
    name = asset.section(u'/', -1);
    co_return;
  }
  void setLooping(bool) override {}
  kit::Task<> play() override {
    *calls += name;
    co_return;
  }
  void stop() override { *calls += u"stop"_s; }

  std::shared_ptr<QStringList> calls;
  QString name;
};

inline kit::Override soundsInto(std::shared_ptr<QStringList> calls) {
  return kit::overrideWith(services::makeAudioPlayerProvider, [calls](kit::Ref) {
    return services::MakeAudioPlayer([calls] { return std::make_shared<Player>(calls); });
  });
}

class Meeting : public testing::Test {
 protected:
  Meeting() {
    service->answer = [this](const core::HttpRequest& call) {
      if (answer) return answer(call);
      return FakeSender::json(200, call.path.endsWith(u"/livekit/token") ? token : Json::object());
    };
  }

  void join() {
    await(session->connect(u"m1"_s, u"Ada"_s, std::nullopt));
    ASSERT_TRUE(container.read(providers::roomNotifierProvider).isConnected());
  }
  QStringList called(const QString& call) const { return client->calls().filter(call); }

  Json token{{"accessToken", "token"},    {"wsUrl", "ws://media"},    {"roomName", "room"},
             {"participantId", "me"},     {"participantName", "Ada"}, {"chatToken", "chat"},
             {"chatParticipantId", "u:1"}};
  std::function<core::HttpResponse(const core::HttpRequest&)> answer;
  std::shared_ptr<kit::ManualClock> clock = std::make_shared<kit::ManualClock>();
  std::shared_ptr<FakeSender> service = std::make_shared<FakeSender>();
  std::shared_ptr<media::FakeMediaClient> client = std::make_shared<media::FakeMediaClient>();
  std::shared_ptr<QStringList> sounds = std::make_shared<QStringList>();
  kit::Container container{overrides()};
  kit::Subscription open = container.keep(providers::roomNotifierProvider);
  std::shared_ptr<providers::RoomNotifier> session =
      container.holder(providers::roomNotifierProvider);

 private:
  std::vector<kit::Override> overrides() {
    using namespace kit;
    auto all = FakeSender::overrides(service);
    all.push_back(
        overrideWith(clockProvider, [this](Ref) -> std::shared_ptr<Clock> { return clock; }));
    all.push_back(
        overrideWith(services::mediaClientProvider,
                     [this](Ref) -> std::shared_ptr<media::MediaClient> { return client; }));
    all.push_back(soundsInto(sounds));
    return all;
  }
};

}  // namespace signals_test
