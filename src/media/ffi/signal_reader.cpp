#include "media/ffi/signal_reader.h"

#include <google/protobuf/unknown_field_set.h>

#include <algorithm>
#include <utility>

#include <QtEndian>

namespace media::ffi {
namespace {

using google::protobuf::UnknownField;

// The numbers of these fields in the server's messages.
enum { join = 1, update = 5, leave = 8, participant = 1, track = 4, trackSid = 1, trackMuted = 4 };
enum { participantSid = 1, participantIdentity = 2, participantState = 3, leaveReason = 2 };
enum { participantVersion = 10, participantJoined = 17 };
enum { subscription = 21, subscriptionSid = 1, subscriptionError = 2 };
constexpr int disconnected = 3, codecUnsupported = 1;

// A message of the server, read without knowing all that may stand in it.
class Fields {
 public:
  explicit Fields(const std::string& message) {
    if (!all_.ParseFromString(message)) all_.Clear();
  }

  template <typename Act>
  void forEachPart(int number, Act act) const {
    forEach(number, UnknownField::TYPE_LENGTH_DELIMITED,
            [&](const UnknownField& part) { act(part.length_delimited()); });
  }
  // The last one counts, as everywhere in such messages.
  std::string text(int number) const {
    std::string last;
    forEachPart(number, [&](const std::string& part) { last = part; });
    return last;
  }
  quint64 value(int number) const {
    quint64 last = 0;
    forEach(number, UnknownField::TYPE_VARINT,
            [&](const UnknownField& one) { last = one.varint(); });
    return last;
  }

 private:
  template <typename Act>
  void forEach(int number, UnknownField::Type type, Act act) const {
    for (int i = 0; i < all_.field_count(); ++i)
      if (const auto& one = all_.field(i); one.number() == number && one.type() == type) act(one);
  }

  google::protobuf::UnknownFieldSet all_;
};

std::string written(const google::protobuf::UnknownFieldSet& fields) {
  std::string bytes;
  fields.SerializeToString(&bytes);
  return bytes;
}

// In a WebSocket. The library takes the longest form of a length for any.
QByteArray binaryFrame(const std::string& message) {
  QByteArray head("\x82\x7f");
  const auto size = qToBigEndian<quint64>(message.size());
  head.append(reinterpret_cast<const char*>(&size), sizeof size);
  return head.append(message.data(), static_cast<qsizetype>(message.size()));
}

QByteArray updateOf(const google::protobuf::UnknownFieldSet& news) {
  google::protobuf::UnknownFieldSet message;
  message.AddLengthDelimited(update, written(news));
  return binaryFrame(written(message));
}

}  // namespace

QByteArray newsOfLeaving(const std::vector<Participant>& people) {
  google::protobuf::UnknownFieldSet news;
  for (const Participant& one : people) {
    google::protobuf::UnknownFieldSet person;
    person.AddLengthDelimited(participantSid, one.sid.toStdString());
    person.AddLengthDelimited(participantIdentity, one.identity.toStdString());
    person.AddVarint(participantState, disconnected);
    news.AddLengthDelimited(participant, written(person));
  }
  return updateOf(news);
}

void SignalReader::take(const QByteArray& bytes) {
  goodbye_ = 0;
  refused_.clear();
  rest_ += bytes;
  if (!isOpen_) {
    const auto end = rest_.indexOf("\r\n\r\n");
    if (end < 0) return;
    rest_.remove(0, end + 4);
    isOpen_ = true;
  }
  while (takeFrame()) continue;
  goodbye_ = std::min(goodbye_, bytes.size());
}

QByteArray SignalReader::takeNewest() {
  google::protobuf::UnknownFieldSet news;
  for (const std::string& identity : std::exchange(overtaken_, {}))
    news.AddLengthDelimited(participant, newest_[identity].person);
  return news.empty() ? QByteArray() : updateOf(news);
}

// Of a WebSocket. Those of clients have a mask, and stay unread.
bool SignalReader::takeFrame() {
  if (rest_.size() < 2) return false;
  const auto first = static_cast<quint8>(rest_[0]), second = static_cast<quint8>(rest_[1] & 0x7f);
  const bool isMasked = rest_[1] & 0x80;
  const qsizetype header = (second == 127 ? 10 : second == 126 ? 4 : 2) + (isMasked ? 4 : 0);
  if (rest_.size() < header) return false;
  const auto size = second == 127   ? qFromBigEndian<quint64>(rest_.constData() + 2)
                    : second == 126 ? qFromBigEndian<quint16>(rest_.constData() + 2)
                                    : second;
  if (static_cast<quint64>(rest_.size() - header) < size) return false;
  const auto length = static_cast<qsizetype>(size);
  const bool isControl = first & 0x08, isLast = first & 0x80;
  if (!isControl && !isMasked) message_ += rest_.sliced(header, length);
  if (!isControl && !isMasked && isLast) read(std::exchange(message_, {}));
  if (first == 0x88) isClosed_ = true;
  rest_.remove(0, header + length);
  return true;
}

void SignalReader::read(const QByteArray& message) {
  const Fields fields(message.toStdString());
  fields.forEachPart(join, [this](const std::string&) { isJoin_ = true; });
  fields.forEachPart(leave, [this](const std::string& goodbye) {
    goodbye_ = std::max(goodbye_, rest_.size());
    goodbyeReason_ = static_cast<DisconnectReason>(Fields(goodbye).value(leaveReason));
  });
  fields.forEachPart(subscription, [this](const std::string& part) {
    const Fields answer(part);
    if (answer.value(subscriptionError) == codecUnsupported)
      refused_ << QString::fromStdString(answer.text(subscriptionSid));
  });
  fields.forEachPart(update, [this](const std::string& people) {
    Fields(people).forEachPart(participant,
                               [this](const std::string& person) { readPerson(person); });
  });
}

void SignalReader::readPerson(const std::string& person) {
  const Fields fields(person);
  const std::string identity = fields.text(participantIdentity);
  News news{person, fields.text(participantSid), fields.value(participantJoined),
            fields.value(participantVersion)};
  News& newest = newest_[identity];
  const bool isOld =
      news.sid == newest.sid ? news.version < newest.version : news.joined < newest.joined;
  if (isOld) {
    overtaken_.insert(identity);
    return;
  }
  newest = std::move(news);
  overtaken_.erase(identity);
  fields.forEachPart(track, [this](const std::string& one) { readTrack(one); });
}

void SignalReader::readTrack(const std::string& track) {
  const Fields fields(track);
  const QString sid = QString::fromStdString(fields.text(trackSid));
  muted_.remove(sid);
  if (fields.value(trackMuted)) muted_.insert(sid);
}

}  // namespace media::ffi
