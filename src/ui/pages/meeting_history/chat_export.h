// The chat of a meeting that is over, as a text file.
#pragma once

#include <optional>

#include "kit/state/container.h"
#include "kit/task.h"

namespace ui {

struct StoredChat {
  QString meetingUuid;
  std::optional<std::int64_t> sessionId;  // none: the whole meeting
  QString title;                          // names the file
};

// Into the downloads folder; says so when it fails.
kit::Task<> exportStoredChat(const kit::Container& container, StoredChat chat);

}  // namespace ui
