#include "providers/chat/transcript_names.h"

#include "core/utils/file_names.h"

using namespace Qt::StringLiterals;

namespace providers {
namespace {

// A title of blanks is none; other blanks than spaces would leave their marks in the name.
QString nameFor(const QString& title, const QString& otherwise) {
  return title.trimmed().isEmpty() ? otherwise : core::plainFileName(title, QString());
}

}  // namespace

QString meetingChatTranscriptFilename(const QString& meetingId, const QString& title) {
  return nameFor(title, u"chat-"_s + meetingId) + u"-chat.txt"_s;
}

QString chatTranscriptFilename(std::int64_t sessionId, const QString& label) {
  return nameFor(label, u"chat-session-"_s + QString::number(sessionId)) + u".txt"_s;
}

}  // namespace providers
