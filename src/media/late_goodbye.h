// The goodbye to a room that was left while its server could not be reached. The library gives none
// later, and the others would see whoever has gone until the server misses him.
#pragma once

#include <QDeadlineTimer>
#include <QNetworkRequest>
#include <QTimer>
#include <QUrl>
#include <QWebSocket>

#include "kit/tasks.h"
#include "platform/open_connections.h"

namespace media {

// What a client tells the server when it leaves.
inline constexpr QLatin1String goodbyeMessage(R"({"leave": {"reason": "CLIENT_INITIATED"}})");

class LateGoodbye : public QObject {
 public:
  // Goes on by itself for as long as the server may not have noticed. `sid` is that of the one who
  // has left: his next one, here or on another device, stays.
  static void say(const QUrl& server, const QString& token, const QString& sid);
  // Who joins with this token comes back to a room, and needs no goodbye there.
  static void takeBack(const QString& token);
  // Ends once nothing is left to be said.
  static kit::Task<> allSaid();

 private:
  LateGoodbye(const QUrl& server, const QString& token, const QString& sid);
  ~LateGoodbye() override;
  void reach();

  const QNetworkRequest request_;
  const QString room_;
  const QDeadlineTimer end_;
  QWebSocket socket_;
  const QNetworkProxy proxy_;
  const platform::PromptConnecting promptly_;
  bool isHeard_ = false;
  QTimer next_;
};

}  // namespace media
