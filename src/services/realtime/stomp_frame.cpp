#include "services/realtime/stomp_frame.h"

using namespace Qt::StringLiterals;

namespace services {
namespace {

constexpr qsizetype longestFrame = 64 * 1024 * 1024;
constexpr std::pair<char16_t, char16_t> escapePairs[] = {
    {u'\\', u'\\'}, {u'\r', u'r'}, {u'\n', u'n'}, {u':', u'c'}};

// These two are older than the escapes.
bool isPlain(const QString& command) { return command == u"CONNECT" || command == u"CONNECTED"; }

QString escaped(const QString& text) {
  QString result;
  for (const QChar c : text) {
    QString written = c;
    for (const auto& [plain, letter] : escapePairs)
      if (c == plain) written = QString(u'\\') + QChar(letter);
    result += written;
  }
  return result;
}

std::optional<QString> unescaped(const QString& text) {
  QString result;
  for (qsizetype i = 0; i < text.size(); ++i) {
    if (text[i] != u'\\') {
      result += text[i];
      continue;
    }
    if (++i == text.size()) return std::nullopt;
    const auto before = result.size();
    for (const auto& [plain, letter] : escapePairs)
      if (text[i] == letter) result += QChar(plain);
    if (result.size() == before) return std::nullopt;
  }
  return result;
}

}  // namespace

QString StompFrame::header(QStringView name) const {
  for (const auto& [key, value] : headers)
    if (key == name) return value;
  return {};
}

QByteArray StompFrame::toBytes(bool escapes) const {
  const auto text = [plain = !escapes || isPlain(command)](const QString& part) {
    // A line break cannot be written in a plain frame, and would begin another header.
    return plain ? QString(part).remove(u'\n').remove(u'\r') : escaped(part);
  };
  QString head = command + u'\n';
  for (const auto& [name, value] : headers) head += text(name) + u':' + text(value) + u'\n';
  const QByteArray content = body.toUtf8();
  if (!content.isEmpty()) head += u"content-length:"_s + QString::number(content.size()) + u'\n';
  return head.toUtf8() + '\n' + content + '\0';
}

std::optional<QList<StompFrame>> StompReader::read(const QByteArray& piece) {
  unread_ += piece;
  QList<StompFrame> frames;
  qsizetype at = 0;
  for (Part found = Part::complete; found == Part::complete;) {
    while (at < unread_.size() && (unread_[at] == '\n' || unread_[at] == '\r')) ++at;
    // Each ends with a null byte: without a new one there is nothing to look for.
    if (at == unread_.size() || !piece.contains('\0')) break;
    StompFrame frame;
    qsizetype end = at;
    found = takeFrame(end, frame);
    if (found == Part::malformed) return std::nullopt;
    if (found == Part::unfinished) break;
    at = end;
    if (frame.command == u"CONNECTED")
      version_ = frame.header(u"version").isEmpty() ? u"1.0"_s : frame.header(u"version");
    frames += frame;
  }
  unread_.remove(0, at);
  if (unread_.size() > longestFrame) return std::nullopt;
  return frames;
}

StompReader::Part StompReader::takeFrame(qsizetype& at, StompFrame& frame) const {
  const auto command = takeLine(at);
  if (!command) return Part::unfinished;
  frame.command = *command;
  const Part headers = takeHeaders(at, frame);
  return headers == Part::complete ? takeBody(at, frame) : headers;
}

// One line without its end; `at` moves behind it. None when no line ends any more.
std::optional<QString> StompReader::takeLine(qsizetype& at) const {
  const auto end = unread_.indexOf('\n', at);
  if (end < 0) return std::nullopt;
  auto line = unread_.sliced(at, end - at);
  if (line.endsWith('\r')) line.chop(1);
  at = end + 1;
  return QString::fromUtf8(line);
}

StompReader::Part StompReader::takeHeaders(qsizetype& at, StompFrame& frame) const {
  const bool plain = !escapes() || isPlain(frame.command);
  while (const auto line = takeLine(at)) {
    if (line->isEmpty()) return Part::complete;
    const auto colon = line->indexOf(u':');
    if (colon < 0) return Part::malformed;
    const auto name = plain ? line->first(colon) : unescaped(line->first(colon));
    const auto value = plain ? line->sliced(colon + 1) : unescaped(line->sliced(colon + 1));
    if (!name || !value) return Part::malformed;
    frame.headers.emplace_back(*name, *value);
  }
  return Part::unfinished;
}

StompReader::Part StompReader::takeBody(qsizetype& at, StompFrame& frame) const {
  bool counted = false;
  const auto length = frame.header(u"content-length").toLongLong(&counted);
  if (counted && (length < 0 || length > longestFrame)) return Part::malformed;
  const auto end = counted ? at + length : unread_.indexOf('\0', at);
  if (end < 0 || end >= unread_.size()) return Part::unfinished;
  if (unread_[end] != '\0') return Part::malformed;
  frame.body = QString::fromUtf8(unread_.sliced(at, end - at));
  at = end + 1;
  return Part::complete;
}

}  // namespace services
