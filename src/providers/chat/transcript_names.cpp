#include "providers/chat/transcript_names.h"

using namespace Qt::StringLiterals;

namespace providers {
namespace {

QString sanitised(QString text) {
  const auto isSafe = [](QChar c) {
    return c.unicode() < 128 && (c.isLetterOrNumber() || u"-_. "_s.contains(c));
  };
  for (QChar& c : text)
    if (!isSafe(c)) c = u'_';
  qsizetype start = 0, end = text.size();
  while (start < end && text[start] == u' ') ++start;
  while (end > start && text[end - 1] == u' ') --end;
  return text.sliced(start, end - start);
}

}  // namespace

QString meetingChatTranscriptFilename(const QString& meetingId, const QString& title) {
  return (title.trimmed().isEmpty() ? u"chat-"_s + meetingId : sanitised(title)) + u"-chat.txt"_s;
}

QString chatTranscriptFilename(std::int64_t sessionId, const QString& label) {
  return (label.trimmed().isEmpty() ? u"chat-session-"_s + QString::number(sessionId)
                                    : sanitised(label)) +
         u".txt"_s;
}

}  // namespace providers
