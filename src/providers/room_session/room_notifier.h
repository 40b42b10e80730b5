// The meeting room session: joins one media room at a time, follows it and leaves it. Its devices,
// subscriptions and the like are companions (room_companions.h). Who may come back after an outage
// is decided in own_meeting.h, whether he is seen and heard at once in absence.h, and what follows
// from a refusal or an end in end_rules.h.
//
// A leave ends a join that is still under way; what that join brings later is thrown away.
#pragma once

#include "kit/state/notifier.h"
#include "providers/room_session/pulse.h"
#include "providers/room_session/room_companions.h"
#include "providers/room_session/room_entry.h"
#include "providers/room_session/room_state.h"
#include "services/media/livekit_service.h"

namespace providers {

class Absence;
class GuestTokenRenewal;
class OwnMeeting;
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
  using Room = std::shared_ptr<media::MediaRoom>;
  using Token = data::LiveKitTokenResponse;

  bool isCurrent(const Attempt& attempt) const { return alive() && attempt.current(); }

  kit::Task<> joinAgain(bool takeover = false) { return begin(std::nullopt, takeover); }
  kit::Task<> answerAtDoor(bool takeover);
  // Without a request it is the last one again.
  kit::Task<> begin(std::optional<JoinRequest> request, bool takeover);
  kit::Task<> join(Attempt attempt, bool takeover);
  kit::Task<Room> enter(Attempt attempt, bool takeover);
  // Also the one that he had, where only newcomers get none. None when he has nothing to return to
  // any more. Fails when he is refused.
  kit::Task<std::optional<Token>> tokenToReturn(Attempt attempt, data::RoomEntry entry);

  void follow(const media::RoomEvent& event);
  void lookRegularly();
  kit::Task<> lookForLife();
  kit::Task<> askToStay();
  void show(const Room& room);
  void tellPlace(bool isEntered);

  void roomEnded(media::DisconnectReason reason);
  void endWith(data::RoomEnd end);
  // Ends everything around the present room or join.
  void letGo();
  void publish(RoomState next);

  std::shared_ptr<services::LiveKitService> service_;
  std::shared_ptr<RoomNews> news_;
  std::shared_ptr<OwnMeeting> meeting_;
  std::shared_ptr<Absence> absence_;
  std::shared_ptr<GuestTokenRenewal> guestToken_;
  RoomCompanions companions_;
  std::optional<JoinRequest> last_;
  kit::Generation joins_;
  bool joining_ = false;
  bool isAsking_ = false;  // whether the user may still be in the room
  Pulse pulse_;            // of the media server
  kit::Timer looks_;       // at it
  media::Tap events_;
  kit::Subscription muted_;  // to whether the system mutes the microphone
};

extern const kit::NotifierProvider<RoomNotifier> roomNotifierProvider;

}  // namespace providers
