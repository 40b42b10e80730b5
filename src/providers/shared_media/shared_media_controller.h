// What one meeting watches together. One person drives the video, the others follow him; everybody
// shows what the service relays, the one who sent it too.
#pragma once

#include "kit/latest.h"
#include "kit/state/notifier.h"
#include "providers/shared_media/shared_media_session.h"

namespace services {
struct StompFrame;
}

namespace providers {

struct SharedMediaState {
  std::optional<SharedMediaSession> session;
  std::optional<QString> myChatId;
  bool isAbandoned = false;  // nobody who could end it is in the meeting
  bool isMuted = false;      // here, until it ends or another one begins

  bool isActive() const { return session && session->isActive() && !isAbandoned; }
  bool isLocalController() const {
    return session && myChatId && session->controllerChatId == myChatId;
  }
  friend bool operator==(const SharedMediaState&, const SharedMediaState&) = default;
};

class SharedMediaController : public kit::Notifier<SharedMediaState> {
 public:
  explicit SharedMediaController(QString meetingId) : meetingId_(std::move(meetingId)) {}

  // Whoever starts drives. Times are the wall clock's milliseconds since 1970. False without a line
  // to the service.
  bool startYoutube(const QString& videoId, std::int64_t nowMs);
  bool startFile(const QString& objectKey, std::int64_t nowMs, const QString& title);
  // For everybody, and without a line as soon as there is one.
  void stop();
  bool mayStop() const;
  void setMuted(bool muted);
  // Where the video stands with the one who drives. False when the meeting is not told: he alone
  // tells it, and not while his next start is on its way.
  bool publishState(std::int64_t anchorTsMs, std::int64_t positionMs, const QString& state,
                    double rate);

  // What the service relays.
  void onSession(const SharedMediaSession& session);

 protected:
  SharedMediaState build() override;

 private:
  void followSurroundings();
  void syncIdentity();
  void waitForStage();
  void requestSync();
  void ask(int times);
  void onFrame(const services::StompFrame& frame);
  void onRelayed(const SharedMediaSession& session);
  bool begin(SharedMediaSession session);
  bool publish(const SharedMediaSession& session);

  const QString meetingId_;
  kit::Subscription frames_, leaders_;
  kit::Timer silence_;
  std::optional<kit::Latest<SharedMediaSession>> relayed_;
  std::optional<SharedMediaSession> toStop_;
  std::optional<SharedMediaSession> begun_;  // until the service has relayed it
  std::optional<std::int64_t> waitsAtMs_;    // where the user's own video goes on once it is seen
};

// By meeting.
extern const kit::Family<kit::NotifierProvider<SharedMediaController>, QString>
    sharedMediaNotifierProvider;

}  // namespace providers
