// The meeting that the user joined last, as long as it goes on. He comes back to it whatever keeps
// newcomers out, and not by himself into the next one in the same room.
#pragma once

#include "data/models/livekit_token.h"
#include "data/room_end.h"
#include "kit/state/container.h"
#include "kit/tasks.h"

namespace providers {

class OwnMeeting : public std::enable_shared_from_this<OwnMeeting> {
 public:
  // To be in the room. What is learnt after its end changes nothing.
  using Attempt = kit::Generation::Token;
  using Reason = data::RoomEnd::Reason;
  using Token = data::LiveKitTokenResponse;

  // `end` is called when it is known that the meeting has ended without him.
  OwnMeeting(kit::Ref ref, std::function<void()> end);

  // By his own hand. The session that is on will be his own, whichever it is.
  void choose(const QString& meetingId);
  void enter();
  // Regularly while he is in the room. `isCertain` when nothing was lost since the last time.
  void stay(bool isCertain);
  void loseRoom(Reason why);  // while its token is still there
  void leave() { isInside_ = false; }
  bool isInside() const { return isInside_; }  // also while he is brought back

  // Whether it is known to have ended without him. Nobody waits long for the service, and a late
  // word still counts.
  kit::Task<bool> hasEnded(Attempt attempt);
  // The same for who comes back. Nobody waits at all who was away for a few seconds.
  kit::Task<bool> hasEndedMeanwhile(Attempt attempt);
  // The same without a question, when the end is told.
  void hearEnd();

  // Whether it is known to go on for him, although the service lets nobody in.
  bool goesOnDespite(Reason refusal) const { return silence() < trustDespite(refusal); }
  // The newest token that he had there, if he may return with it all the same. Where only a slow
  // answer keeps him out, it is asked for again and waited for longer.
  kit::Task<std::optional<Token>> tokenDespite(Attempt attempt, Reason refusal);

 private:
  kit::Duration silence() const { return clock_->steadyNow() - heard_; }
  // So long it is taken to go on without a word. Not at all when the refusal is meant for him.
  kit::Duration trustDespite(Reason refusal) const;
  bool mayHaveEnded() const;
  kit::Task<bool> hasEnded(Attempt attempt, kit::Duration longest);
  kit::Task<bool> ask(Attempt attempt);

  const kit::Ref ref_;
  const std::shared_ptr<kit::Clock> clock_;
  const std::function<void()> end_;
  QString meetingId_;
  bool isInside_ = false;
  bool leads_ = false;
  std::optional<Token> token_;  // of the room that he lost
  kit::Instant heard_;          // when it was last known that the meeting goes on
  kit::Instant doubted_;        // when it was last uncertain, as the media room was lost
};

}  // namespace providers
