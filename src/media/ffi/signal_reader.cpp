#include "media/ffi/signal_reader.h"

#include <google/protobuf/unknown_field_set.h>

#include <algorithm>

#include <QtEndian>

namespace media::ffi {
namespace {

using google::protobuf::UnknownField;

// The numbers of these fields in the server's messages.
enum { join = 1, update = 5, leave = 8, participant = 1, track = 4, trackSid = 1, trackMuted = 4 };
enum { participantSid = 1, participantIdentity = 2, participantState = 3, leaveReason = 2 };
enum { subscription = 21, subscriptionSid = 1, subscriptionError = 2 };
constexpr int disconnected = 3, codecUnsupported = 1;

template <typename Act>
void forEach(const std::string& message, int number, UnknownField::Type type, Act act) {
  google::protobuf::UnknownFieldSet fields;
  if (!fields.ParseFromString(message)) return;
  for (int i = 0; i < fields.field_count(); ++i)
    if (const auto& one = fields.field(i); one.number() == number && one.type() == type) act(one);
}

template <typename Act>
void forEachPart(const std::string& message, int number, Act act) {
  forEach(message, number, UnknownField::TYPE_LENGTH_DELIMITED,
          [&](const UnknownField& part) { act(part.length_delimited()); });
}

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

}  // namespace

QByteArray newsOfLeaving(const std::vector<Participant>& people) {
  google::protobuf::UnknownFieldSet news, message;
  for (const Participant& one : people) {
    google::protobuf::UnknownFieldSet person;
    person.AddLengthDelimited(participantSid, one.sid.toStdString());
    person.AddLengthDelimited(participantIdentity, one.identity.toStdString());
    person.AddVarint(participantState, disconnected);
    news.AddLengthDelimited(participant, written(person));
  }
  message.AddLengthDelimited(update, written(news));
  return binaryFrame(written(message));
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
  rest_.remove(0, header + length);
  return true;
}

void SignalReader::read(const QByteArray& message) {
  const auto readTrack = [this](const std::string& one) {
    QString sid;
    bool isMuted = false;
    forEachPart(one, trackSid,
                [&](const std::string& text) { sid = QString::fromStdString(text); });
    forEach(one, trackMuted, UnknownField::TYPE_VARINT,
            [&](const UnknownField& value) { isMuted = value.varint(); });
    muted_.remove(sid);
    if (isMuted) muted_.insert(sid);
  };
  forEachPart(message.toStdString(), join, [this](const std::string&) { isJoin_ = true; });
  forEachPart(message.toStdString(), leave, [this](const std::string& goodbye) {
    goodbye_ = std::max(goodbye_, rest_.size());
    forEach(goodbye, leaveReason, UnknownField::TYPE_VARINT, [this](const UnknownField& value) {
      goodbyeReason_ = static_cast<DisconnectReason>(value.varint());
    });
  });
  forEachPart(message.toStdString(), subscription, [this](const std::string& answer) {
    forEach(answer, subscriptionError, UnknownField::TYPE_VARINT, [&](const UnknownField& why) {
      if (why.varint() != codecUnsupported) return;
      forEachPart(answer, subscriptionSid,
                  [this](const std::string& sid) { refused_ << QString::fromStdString(sid); });
    });
  });
  forEachPart(message.toStdString(), update, [&](const std::string& people) {
    forEachPart(people, participant,
                [&](const std::string& person) { forEachPart(person, track, readTrack); });
  });
}

}  // namespace media::ffi
