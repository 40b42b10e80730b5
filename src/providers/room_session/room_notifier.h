// The meeting room session: joins one media room at a time, follows it and leaves it. Its devices,
// subscriptions and the like are companions (room_companions.h).
//
// A leave ends a join that is still under way; what that join brings later is thrown away.
#pragma once

#include "kit/state/notifier.h"
#include "providers/room_session/pulse.h"
#include "providers/room_session/room_companions.h"
#include "providers/room_session/room_state.h"
#include "services/media/livekit_service.h"

namespace providers {

class RoomNews;

class RoomNotifier : public kit::Notifier<RoomState> {
 public:
  using Text = std::optional<QString>;

  // Joining never throws: a failure becomes the state's error. It is ignored during another join.
  kit::Task<> connect(QString meetingId, Text participantName, Text password,
                      bool takeover = false);
  // These join the meeting of the last join again, if there was one: the first by itself, the
  // others by the user's own hand.
  kit::Task<> reconnectToLastMeeting();
  kit::Task<> retryJoin();
  kit::Task<> retryJoinWithTakeover();  // in place of the account's other device
  kit::Task<> retryJoinWithPasscode(QString passcode);

  // Ends the room when the meeting has ended while nothing was heard of it: the user must not come
  // into the next one by himself. Answers whether that is known to be so; a late word of the
  // service still counts.
  kit::Task<bool> missedTheEnd();
  // The same without a question, when the end is told.
  void hearEnd();

  // Nobody brings the user back any more: whoever was inside is away from now on.
  void givenUp();

  // Fetches a token ahead while no room is live. Never fails.
  kit::Task<> prewarm(QString meetingId, Text participantName, Text password);

  // Throws with a text to show.
  kit::Task<> updateDisplayName(QString name);

  // The user's leave. The state changes at once; the task ends when the room is closed.
  kit::Task<> disconnect();

  // Shows the room as it is now. Room events do that by themselves.
  void refreshTrackState();

 protected:
  RoomState build() override;

 private:
  using Attempt = kit::Generation::Token;
  using Start = std::function<kit::Task<>(RoomCompanion&)>;
  struct LastJoin {
    QString meetingId;
    Text participantName;
    Text password;
    bool wasInside = false;  // and has not left it since
    kit::Instant seen;       // when the user was last inside, or came to the door himself
    kit::Instant heard;      // when it was last known that the meeting goes on
    kit::Instant doubted;    // when it was last uncertain, as the media room was lost
    std::optional<data::LiveKitTokenResponse> token;  // the newest one with which he was inside
    bool hasLed = false;                              // when he was last inside
  };

  bool isCurrent(const Attempt& attempt) const { return alive() && attempt.current(); }
  kit::Task<> begin(LastJoin next, bool takeover);
  kit::Task<data::RoomEntry> entryFor(LastJoin join, bool takeover);
  kit::Task<> join(Attempt attempt, bool takeover);
  kit::Task<std::shared_ptr<media::MediaRoom>> enter(Attempt attempt, bool takeover);
  kit::Task<> startCompanions(Attempt attempt, Start start);
  RoomState present(const std::shared_ptr<media::MediaRoom>& room) const;
  void tellPlace(bool isEntered);
  void keepGuestToken(const QString& meetingId);
  void keepGuestName(const QString& name);
  void follow(const media::RoomEvent& event);
  void lookRegularly();
  kit::Task<> lookForLife();
  kit::Task<> renewChatToken();
  kit::Task<> askToStay();
  // Also the one that he had, where only newcomers get none. None when he has nothing to return to
  // any more. Fails when he is refused.
  kit::Task<std::optional<data::LiveKitTokenResponse>> tokenToReturn(Attempt attempt,
                                                                     data::RoomEntry entry);
  // Whom the media server has not lost is in the meeting that is on, whatever the chat tells.
  bool mayHaveMissedTheEnd() const;
  kit::Task<bool> askForEnd();
  // Whether the user's own meeting is known to go on for him, although the service lets nobody in.
  bool goesOnDespite(data::RoomEnd::Reason refusal) const;
  // Nobody waits for the answer who was away for a few seconds.
  kit::Task<bool> comesTooLate();
  bool endsWithin(kit::Duration time, const std::optional<QString>& chatToken) const;
  kit::Task<> joinAgain(bool takeover = false);
  kit::Task<> answerAtDoor(bool takeover);
  void judgeAbsence();
  void roomEnded(media::DisconnectReason reason);
  void endWith(data::RoomEnd end);
  // Ends everything around the present room or join.
  void letGo();
  void publish(RoomState next);

  std::shared_ptr<services::LiveKitService> service_;
  RoomCompanions companions_;
  std::shared_ptr<RoomNews> news_;
  std::optional<LastJoin> last_;
  kit::Generation joins_;
  Pulse pulse_;                 // of the media server
  kit::Timer looks_;            // at it
  kit::Duration renewsFrom_{};  // the chat token
  bool isAsking_ = false;       // whether the user may still be in the room
  bool joining_ = false;
  bool companionsRun_ = false;
  media::Tap events_;
  kit::Subscription muted_;  // to whether the system mutes the microphone
};

extern const kit::NotifierProvider<RoomNotifier> roomNotifierProvider;

}  // namespace providers
