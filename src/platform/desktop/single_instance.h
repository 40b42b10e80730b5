// One running program a user: the first start holds a lock and listens, later ones hand over.
#pragma once

#include <functional>
#include <memory>

#include <QByteArray>
#include <QFile>
#include <QLocalServer>
#include <QString>

#include "kit/instant.h"

namespace platform {

struct SecondStart {
  QString link;                // Empty when it was started without one.
  QByteArray activationToken;  // The desktop's leave to come to the front; may be empty.
  QString display;             // The X server that its windows would be on; may be empty.
  kit::Duration lastUse{};     // When somebody used that one; zero when nobody knows.

  bool operator==(const SecondStart&) const = default;
};

class SingleInstance {
 public:
  // False leaves the place to the later start, which gets it when this program makes way.
  using Listener = std::function<bool(const SecondStart&)>;

  // The folder is the user's runtime folder unless given.
  explicit SingleInstance(const QString& name, QString folder = {});
  ~SingleInstance();

  // Also true when there is no place for a lock: better two windows than none.
  bool isFirst() const { return first_; }

  // For the first instance, with an event loop. Only programs of the same user are heard.
  void listen(Listener listener);

  // Makes way for the next start while this program still finishes its work.
  void release();

  // For a later one. Waits until the first has taken the message; false when it never does. This
  // one is the first from then on if that has ended instead.
  bool handOver(const SecondStart& start);

 private:
  bool takeLock();
  void take(QLocalSocket* socket);

  QString socketPath_;
  QFile lock_;
  bool first_ = false;
  QLocalServer server_;
  Listener listener_;
};

}  // namespace platform
