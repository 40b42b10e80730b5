// Waiting to be let into a meeting. The host's decision comes over the realtime channel; asking the
// service every few seconds makes good what is lost there.
#pragma once

#include "data/repositories/meeting_repository.h"
#include "kit/clock.h"
#include "kit/state/notifier.h"
#include "kit/tasks.h"
#include "services/realtime/stomp_frame.h"

namespace providers {

struct WaitingRoomState {
  enum class Kind { initial, waiting, admitted, denied };

  Kind kind = Kind::initial;
  QString meetingUuid;
  QString userName;           // while waiting
  kit::Instant requestedAt;   // while waiting
  bool isNotStarted = false;  // while waiting: nobody has begun the meeting yet
  bool isUnanswered = false;  // while waiting: the service has been silent for a while
  QString deniedReason;       // "sign_in_required", "ended", "expired", "cancelled", or empty

  bool isWaiting() const { return kind == Kind::waiting; }
  bool isAdmitted() const { return kind == Kind::admitted; }
  bool isDenied() const { return kind == Kind::denied; }
  friend bool operator==(const WaitingRoomState&, const WaitingRoomState&) = default;
};

class WaitingRoomNotifier : public kit::Notifier<WaitingRoomState> {
 public:
  // Asks for entry and waits for the answer, which becomes the state. Never throws. Whoever goes
  // elsewhere before he is let in leaves the queue, too.
  kit::Task<> requestJoin(QString meetingId);
  // The user has begun the meeting himself.
  void started() { decide(WaitingRoomState::Kind::admitted); }

 protected:
  WaitingRoomState build() override;

 private:
  using Request = kit::Generation::Token;

  bool isCurrent(const Request& request) const { return alive() && request.current(); }
  void listen(const QString& participantKey, const QString& userName);
  kit::Task<> ask(QString userName);
  kit::Task<> checkReadiness(bool hasNews = false);
  kit::Task<> stayOnList();
  kit::Task<> learnWhy(bool hasEnded);
  void heard();
  void applyReadiness(const data::JoinReadiness& answer, bool hasNews);
  void onFrame(const services::StompFrame& frame);
  void decide(WaitingRoomState::Kind outcome, QString reason = {});
  void turnAway(QString reason);
  void judgeAbsence();
  void stop();
  void leaveQueue();

  std::shared_ptr<data::MeetingRepository> repository_;
  kit::SerialQueue door_;  // the service hears that somebody came before it hears that he left
  QString meetingId_;
  std::optional<QString> guestId_;  // none for a signed-in user
  bool queued_ = false;             // and not let in yet
  bool isOnList_ = false;           // of those who wait, for all we know
  int looks_ = 0;                   // at a meeting that is on
  kit::Duration believedFrom_{};    // that one may come in
  kit::Instant cameAt_;             // a sleepMark()
  kit::Generation requests_;
  std::optional<kit::Instant> begunAt_;  // the newest session that we know of
  kit::Subscription queue_;
  kit::Timer poll_;
  kit::Timer silence_;
};

extern const kit::NotifierProvider<WaitingRoomNotifier> waitingRoomNotifierProvider;

// Whether the one who waits could start the meeting himself.
extern const kit::Cell<bool> waitingHostCanStartProvider;

}  // namespace providers
