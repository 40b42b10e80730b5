// A conversation as a text file.
#pragma once

#include "kit/state/container.h"
#include "message_list_model.h"

namespace ui {

// All that fits, however far back the service has it. Tells what has become of it.
kit::Task<> saveChatTranscript(const kit::Container& container, QString meetingId,
                               MessageFilter filter);

QString chatTranscript(const QList<providers::ChatState::Message>& messages, kit::Instant now);
QString chatTranscriptName(kit::Instant now);

}  // namespace ui
