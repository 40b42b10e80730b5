// Follows what the service tells about the meeting and its participants.
#pragma once

#include "data/models/web_socket_event.h"
#include "kit/latest.h"
#include "providers/room_page/room_context.h"

namespace providers {

class RoomEvents {
 public:
  explicit RoomEvents(RoomContext& context);

  // Anew with each connection: leaving another meeting may have taken the topics along.
  void subscribe();

  // Asks for what events would have told while there was no connection, and before it.
  void askAgain();

  void meetingEvent(const data::WebSocketEvent& event);
  void participantEvent(const data::WebSocketEvent& event);

  // The meeting's announced end.
  struct Ending {
    int secondsLeft = 0;
    QString reason;  // the service's word
    friend bool operator==(const Ending&, const Ending&) = default;
  };
  void expectEnd(std::int64_t seconds, const QString& reason);
  std::optional<Ending> ending() const;

 private:
  using Json = kit::Json;
  struct End {
    kit::Instant at;
    QString reason;
  };

  // For whoever is in the meeting here.
  void tell(const QString& news) const;
  void expiring(const Json& details);
  void updated(const Json& details);
  void askForMeeting();
  kit::Task<> loadMeeting();
  void muted(const QString& identity);
  void muteAll();
  void roleChanged(const Json& data);
  void tellOwnRole(bool isCoHost);
  kit::Task<> askRoles();
  void recorderStarted(const QString& identity, const QString& name);
  void recorderStopped(const QString& identity, const QString& name);
  void recordingPermission(const Json& details);

  RoomContext& context_;
  kit::Subscription meeting_;
  kit::Subscription participants_;
  std::optional<End> end_;
  int updates_ = 0;  // that came since the meeting was last asked for
  bool loading_ = false;
  kit::Timer secondLook_;
  kit::Latest<data::WebSocketEvent> hands_;
};

}  // namespace providers
