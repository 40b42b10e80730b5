// The media library's way to its server leads through a port of this program. The library itself
// knows few proxies, waits long at dead addresses, and lets go of all sound and pictures as soon as
// a server refuses it. It has a thread of its own, so that no offer or answer waits for the
// application's, which is busy just then: it builds the page of the meeting.
#pragma once

#include <functional>
#include <memory>

#include <QTcpServer>
#include <QTcpSocket>
#include <QTimer>
#include <QUrl>

#include "media/ffi/signal_reader.h"
#include "media/media_types.h"

namespace media::ffi {

class SignalProxy : public QTcpServer {
 public:
  // Ends after the last of its owners, when the library has had time for its last words.
  static std::shared_ptr<SignalProxy> to(QUrl server);

  const QUrl& server() const { return server_; }
  // What the library takes for the server's address.
  QString entrance() const;
  // From now on, when the server cannot be reached, the library waits here until it can.
  void beginToWait();
  // Ends what is open; the library comes again at once.
  void interrupt();
  // Then it finds nobody any more. Where a line is open, the server is told this short text first.
  void shut(QLatin1String message);

  // Called on the application's thread with why the server says goodbye, and with what lets that
  // through to the library. Until then it waits here.
  using Goodbye = std::function<void(DisconnectReason why, std::function<void()> pass)>;
  void onGoodbye(Goodbye call);
  // Called on the application's thread with a track that the server refuses.
  using Refusal = std::function<void(const QString& sid)>;
  void onRefusal(Refusal call);
  // The library takes this for the server's next message. False where none can come in between.
  bool interject(const QByteArray& message);

  // Whether another way leads to the server now than when the library reached it.
  bool mayBeCutOff();
  // Says something to the server that needs no answer.
  void call();
  // Whether the server has received all that was said.
  bool isHeard();

  // Why the server was not reached last.
  std::optional<MediaError> failure();
  // What the server has told since it was reached last.
  SignalReader told();

 private:
  explicit SignalProxy(QUrl server);
  void admit(QTcpSocket* library);
  void lead(QTcpSocket* library, const QByteArray& request);
  void knock(QTimer* search, QTcpSocket* library, const QByteArray& request);
  void hear(QTcpSocket* server, QTcpSocket* library, QByteArray& bytes);
  bool isAnyLine(bool (*is)(const QAbstractSocket&));

  const QUrl server_;
  bool waits_ = false;
  std::optional<MediaError> failure_;
  SignalReader told_;
  // By the library, over the line that it opened last.
  std::shared_ptr<SignalReader> said_ = std::make_shared<SignalReader>();
  Goodbye goodbyeCame_;
  Refusal refusalCame_;
};

}  // namespace media::ffi
