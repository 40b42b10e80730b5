// A conversation as a text file.
#pragma once

#include "providers/chat/chat_state.h"

namespace ui {

QString chatTranscript(const QList<providers::ChatState::Message>& messages, kit::Instant now);
QString chatTranscriptName(kit::Instant now);

}  // namespace ui
