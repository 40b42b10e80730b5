// Brings a lost meeting back: for one minute it joins again and again, whenever the service can be
// reached, and gives up early where trying again cannot help.
#pragma once

#include <QObject>

#include "kit/state/notifier.h"
#include "kit/tasks.h"

namespace providers {

enum class RoomReconnectPhase { idle, reconnecting, waitingForNetwork, exhausted };

struct RoomReconnectStatus {
  RoomReconnectPhase phase = RoomReconnectPhase::idle;
  kit::Duration remaining{0};  // until it gives up
  int attempt = 0;
  bool isTrying() const {
    return phase == RoomReconnectPhase::reconnecting ||
           phase == RoomReconnectPhase::waitingForNetwork;
  }
  friend bool operator==(const RoomReconnectStatus&, const RoomReconnectStatus&) = default;
};

class RoomReconnectController : public kit::Notifier<RoomReconnectStatus> {
 public:
  static constexpr kit::Duration window = std::chrono::seconds(60);  // so long it tries

  void start(const QString& meetingId);    // does nothing while it is trying already
  void restart(const QString& meetingId);  // with a full minute
  void stop();

 protected:
  RoomReconnectStatus build() override;

 private:
  bool active() const { return deadline_.has_value(); }
  kit::Duration now() const;
  kit::Duration remaining() const;
  void schedule(kit::Duration delay);
  void retrySoon();
  kit::Task<> attempt();
  void judge();
  void restoreChannel();
  kit::Duration nextBackoff();
  void setPhase(RoomReconnectPhase phase);
  void tick();
  void teardown();

  QString meetingId_;
  std::optional<kit::Duration> deadline_;
  std::optional<kit::Duration> lastAttempt_;
  kit::Duration backoff_{0};
  int duplicateRetries_ = 0;
  bool busy_ = false;
  kit::Generation windows_;
  kit::Timer next_;
  kit::Timer countdown_;
  std::unique_ptr<QObject> resuming_;
};

extern const kit::NotifierProvider<RoomReconnectController> roomReconnectControllerProvider;

}  // namespace providers
