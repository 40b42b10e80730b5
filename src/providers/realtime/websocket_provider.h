// The state of the realtime channel, and the one way to open and close it.
#pragma once

#include "kit/state/notifier.h"
#include "services/realtime/websocket_service.h"

namespace providers {

class WebSocketState {
 public:
  static WebSocketState disconnected() { return WebSocketState(Kind::disconnected); }
  static WebSocketState connecting() { return WebSocketState(Kind::connecting); }
  static WebSocketState connected(int reconnectionAttempts = 0);
  static WebSocketState error(QString message, bool isAuthError = false);

  bool isDisconnected() const { return kind_ == Kind::disconnected; }
  bool isConnecting() const { return kind_ == Kind::connecting; }
  bool isConnected() const { return kind_ == Kind::connected; }
  bool isError() const { return kind_ == Kind::error; }
  // Whether nobody needs to ask for a connection.
  bool isBusy() const { return isConnecting() || isConnected(); }

  int reconnectionAttempts() const { return reconnectionAttempts_; }
  const QString& message() const { return message_; }
  bool isAuthError() const { return isAuthError_; }

  QString toText() const;
  friend bool operator==(const WebSocketState&, const WebSocketState&) = default;

 private:
  enum class Kind { disconnected, connecting, connected, error };
  explicit WebSocketState(Kind kind) : kind_(kind) {}

  Kind kind_;
  int reconnectionAttempts_ = 0;
  QString message_;
  bool isAuthError_ = false;
};

class WebSocketNotifier : public kit::Notifier<WebSocketState> {
 public:
  using Guest = services::WebSocketService::Guest;

  // Connects as the signed-in user, or as the guest when nobody is. Does nothing while the channel
  // is up or coming up, unless the guest brings a new chat token. Never throws.
  kit::Task<> connect(Guest guest = {});
  // Somebody has signed in: the line becomes his, with all its subscriptions.
  kit::Task<> connectAsUser();
  // Forgets all subscriptions.
  void disconnect();

  // As the service's.
  kit::Subscription subscribe(const QString& destination,
                              services::WebSocketService::FrameHandler handler);
  virtual bool send(const kit::Json& payload, const QString& destination);
  int reconnectionAttempts() const { return service_->reconnectionAttempts(); }

 protected:
  WebSocketState build() override;
  // Being connected once more is news, too: something was missed.
  bool updateShouldNotify(const WebSocketState& before, const WebSocketState& now) const override {
    return now.isConnected() || before != now;
  }

 private:
  kit::Task<> reopen(Guest guest);
  kit::Task<> open(Guest guest);
  services::WebSocketService::Events events();
  void publish(WebSocketState next);

  std::shared_ptr<services::WebSocketService> service_;
  QString chatToken_;
  kit::Generation requests_;
};

extern const kit::NotifierProvider<WebSocketNotifier> webSocketNotifierProvider;

// A listener to the channel's state that calls with each new connection, and when topics are heard
// at last that were refused. Nobody repeats what was told until then, so whoever follows events
// asks for what they would have brought:
//
//   ref().listen(webSocketNotifierProvider, withEachConnection([this] { askAgain(); }));
template <typename Call>
auto withEachConnection(Call call) {
  return [call](const WebSocketState*, const WebSocketState& now) {
    if (now.isConnected()) call();
  };
}

// The chat token of the meeting in progress, empty outside of one.
extern const kit::Cell<QString> sessionChatTokenProvider;

}  // namespace providers
