// Who waits to be let into the running meeting, for its hosts; all others find nobody here. Whether
// a host on his way back may still let them in, the service knows.
#pragma once

#include "kit/json.h"
#include "kit/state/notifier.h"
#include "kit/tasks.h"
#include "services/realtime/stomp_frame.h"

namespace providers {

struct WaitingParticipant {
  QString participantKey;  // "u:" a user, "g:" a guest, "p:" a caller by phone
  QString participantName;
  bool answeredRing = false;  // came because the meeting rang

  static WaitingParticipant fromJson(const kit::Json& json);
  QString knocks() const;  // says so to whoever may let him in
  bool hasName() const { return !participantName.trimmed().isEmpty(); }
  bool isPhone() const { return participantKey.startsWith(u"p:"); }
  friend bool operator==(const WaitingParticipant&, const WaitingParticipant&) = default;
};

struct WaitingRoomParticipantsState {
  QString meetingUuid;  // empty before the first start
  QList<WaitingParticipant> participants;
  friend bool operator==(const WaitingRoomParticipantsState&,
                         const WaitingRoomParticipantsState&) = default;
};

class WaitingRoomParticipantsNotifier : public kit::Notifier<WaitingRoomParticipantsState> {
 public:
  // Follows this meeting from now on.
  kit::Task<> start(QString meetingId);
  // Who no longer leads the meeting does not hear of them any more.
  void stop();
  // Never fails; what cannot be loaded leaves the list as it is.
  kit::Task<> load();

  // The person leaves the list at once, and comes back when the call fails, as it then does. Who
  // waits no more need not be let in: that is no failure.
  kit::Task<> admit(QString participantKey);
  kit::Task<> deny(QString participantKey);

 protected:
  WaitingRoomParticipantsState build() override;

 private:
  using Entries = QList<WaitingParticipant>;

  std::optional<QString> chatToken() const;
  void onFrame(const services::StompFrame& frame);
  // What the service has answered to this question, or told of itself after it.
  void take(Entries list, int question);
  void show();
  // Takes somebody off the list for as long as the decision succeeds.
  kit::Task<> decide(QString participantKey, bool admitted);

  kit::Generation lists_;        // a new one with every list that the service has sent
  Entries waiting_;              // on the last of them
  int asked_ = 0;                // questions for a list, and decisions
  int answered_ = 0;             // the last of them that has no news any more
  QHash<QString, int> decided_;  // about whom; only answers to later questions know of it
  kit::Subscription topic_;
  kit::Timer secondLook_;
};

extern const kit::NotifierProvider<WaitingRoomParticipantsNotifier>
    waitingRoomParticipantsNotifierProvider;

}  // namespace providers
