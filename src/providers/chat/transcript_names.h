// File names of exported chats.
#pragma once

#include <cstdint>

#include <QString>

namespace providers {

// Of a whole meeting; "chat-<id>-chat.txt" without a title.
QString meetingChatTranscriptFilename(const QString& meetingId, const QString& title = {});
// Of one held session; "chat-session-<id>.txt" without a label.
QString chatTranscriptFilename(std::int64_t sessionId, const QString& label = {});

}  // namespace providers
