// Reads along what the server tells the library, for what the library keeps to itself or misses:
// which tracks are muted in the room or refused, who is taken for what he no longer is, and the
// goodbye. A host's word that is lost with a dead line comes no second time. Of what the library
// tells the server it only knows where a message ends, and that none follows.
#pragma once

#include <map>
#include <set>
#include <string>
#include <vector>

#include <QByteArray>
#include <QSet>
#include <QStringList>

#include "media/media_types.h"

namespace media::ffi {

// As the server tells that somebody has left.
QByteArray newsOfLeaving(const std::vector<Participant>& people);

class SignalReader {
 public:
  // All that comes over one line, in pieces of any size.
  void take(const QByteArray& bytes);

  // Whether the line belongs to a new join, and takes no lost connection up again.
  bool isJoin() const { return isJoin_; }
  bool isMuted(const QString& sid) const { return muted_.contains(sid); }
  // How much of what was taken last is the server's goodbye, after which nothing follows.
  qsizetype goodbye() const { return goodbye_; }
  DisconnectReason goodbyeReason() const { return goodbyeReason_; }
  // The tracks for which it has no codec that is known here, in what was taken last.
  const QStringList& refused() const { return refused_; }
  // What the library has to hear once more, between two messages. A busy server's news of somebody
  // overtake each other, and the library believes the last: he would stay black or silent.
  QByteArray takeNewest();
  // Whoever speaks here has said that he will say no more.
  bool isClosed() const { return isClosed_; }
  // Between two messages.
  bool isAtRest() const { return isOpen_ && rest_.isEmpty() && message_.isEmpty(); }

 private:
  bool takeFrame();
  void read(const QByteArray& message);
  void readPerson(const std::string& person);
  void readTrack(const std::string& track);

  QByteArray rest_;
  QByteArray message_;  // as far as it has come
  bool isOpen_ = false;
  bool isClosed_ = false;
  bool isJoin_ = false;
  qsizetype goodbye_ = 0;
  DisconnectReason goodbyeReason_ = DisconnectReason::unknown;
  QStringList refused_;
  QSet<QString> muted_;
  struct News {
    std::string person;
    std::string sid;  // another one each time that he comes
    quint64 joined = 0, version = 0;
  };
  std::map<std::string, News> newest_;  // of everybody, by identity
  std::set<std::string> overtaken_;     // whose last news were not the newest
};

}  // namespace media::ffi
