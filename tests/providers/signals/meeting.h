// A meeting in which one can hear what the program plays.
#pragma once

#include "services/sounds/audio_player.h"
#include "testing/meeting.h"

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

class Meeting : public testing_kit::Meeting {
 protected:
  explicit Meeting(std::shared_ptr<QStringList> heard = std::make_shared<QStringList>())
      : testing_kit::Meeting({soundsInto(heard)}), sounds(std::move(heard)) {}

  std::shared_ptr<QStringList> sounds;
};

}  // namespace signals_test
