// The program's one line to the meeting service's live events. It comes back by itself after a
// drop, speaks for whoever is signed in at that moment, and brings every subscription with it.
#pragma once

#include <map>

#include "kit/state/basics.h"
#include "kit/tasks.h"
#include "services/realtime/stomp_connection.h"
#include "services/realtime/websocket_event_handler.h"
#include "storage/storage_service.h"

namespace services {

enum class WsConnectionState { disconnected, connecting, connected, error };

class WebSocketService : public std::enable_shared_from_this<WebSocketService> {
 public:
  using FrameHandler = std::function<void(const StompFrame&)>;

  // Who speaks when nobody is signed in; what is empty is not sent.
  struct Guest {
    QString meetingId;
    QString guestName;
    QString participantId;
    QString chatToken;
    friend bool operator==(const Guest&, const Guest&) = default;
  };

  struct Events {
    std::function<void()> authError;     // after `error`
    std::function<void()> connected;     // each time, and when refused topics are heard at last
    std::function<void()> disconnected;  // dropped; a new attempt follows by itself
    std::function<void(const QString& reason)> error;
  };

  // Gets a new access token for the signed-in user; may throw.
  using RenewSession = std::function<kit::Task<>()>;

  WebSocketService(std::shared_ptr<StorageService> storage, std::shared_ptr<kit::Clock> clock,
                   RenewSession renewSession);

  // Begins to connect, as the signed-in user or else as the guest. Ends before the line is up. The
  // line of a user whose session has ended stays down.
  kit::Task<> connectAuthenticated(Guest guest, Events events);
  void disconnect(bool preserveSubscriptions = false);

  // Live at once or with the next connection, and after every later one, until the handle ends.
  kit::Subscription subscribe(const QString& destination, FrameHandler handler);

  // Whether the message went out. Texts go as they are, all else as JSON.
  bool send(const kit::Json& payload, const QString& destination);

  WsConnectionState state() const { return state_; }
  // Failed attempts since the line was last up.
  int reconnectionAttempts() const { return isConnected() ? 0 : attempts_; }
  const WebSocketEventHandler& eventHandler() const { return eventHandler_; }

 private:
  struct Listener {
    int id;
    QString destination;
    FrameHandler handler;
    bool isConfirmed = false;
  };

  kit::Task<> open();
  kit::Task<std::optional<QString>> freshToken();
  void retry();
  void onConnected();
  void onFrame(const StompFrame& frame);
  void onReceipt(const StompFrame& frame);
  void onError(const StompFrame& frame);
  void onEnded(const QString& reason);
  void deliver(const StompFrame& message);
  QString refusedBy(const StompFrame& error) const;
  void postpone(const QString& destination);
  bool isPostponed(const QString& destination) const;
  void proveLine();
  void startAfresh();
  void sendSubscribe(Listener& listener);
  void unsubscribe(int id);
  bool isConnected() const { return connection_ && connection_->isConnected(); }

  std::shared_ptr<StorageService> storage_;
  std::shared_ptr<kit::Clock> clock_;
  RenewSession renewSession_;
  WebSocketEventHandler eventHandler_;
  WsConnectionState state_ = WsConnectionState::disconnected;
  Guest guest_;
  Events events_;
  bool signedIn_ = false;
  int attempts_ = 0;         // that failed, or brought a line that did not hold
  bool isUp_ = false;        // or was, until the present line ended
  bool isUnproven_ = false;  // the last line that was up did not hold
  bool isRefused_ = false;
  kit::Timer proof_;
  kit::Generation opening_;
  kit::Timer retry_;
  std::unique_ptr<StompConnection> connection_;
  QList<Listener> listeners_;
  // Whatever the service refuses costs the whole line: it is asked for ever less often.
  struct Refusal {
    int times = 0;
    std::optional<kit::Timer> pause;
  };
  std::map<QString, Refusal> refusals_;  // by destination, for many listen anew on every line
  int lastId_ = 0;
};

extern const kit::Provider<std::shared_ptr<WebSocketService>> websocketServiceProvider;

}  // namespace services
