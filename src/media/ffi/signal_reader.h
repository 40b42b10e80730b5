// Reads along what the server tells the library, for what the library keeps to itself: which tracks
// are muted in the room. A host's word that is lost with a dead line comes no second time.
#pragma once

#include <QByteArray>
#include <QSet>
#include <QString>

namespace media::ffi {

class SignalReader {
 public:
  // All that comes over one line, in pieces of any size.
  void take(const QByteArray& bytes);

  bool isMuted(const QString& sid) const { return muted_.contains(sid); }

 private:
  bool takeFrame();
  void read(const QByteArray& message);

  QByteArray rest_;
  QByteArray message_;  // as far as it has come
  bool isOpen_ = false;
  QSet<QString> muted_;
};

}  // namespace media::ffi
