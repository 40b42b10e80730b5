// What a meeting watches together, as the service tells everybody.
#pragma once

#include <cstdint>
#include <optional>

#include <QString>

#include "kit/json.h"

namespace providers {

struct SharedMediaSession {
  QString provider = QStringLiteral("none");  // or "youtube", "file"
  QString sourceId;                           // the video's id, or the key of the uploaded file
  std::optional<QString> title;
  QString state = QStringLiteral("stopped");  // or "playing", "paused", "ended"
  std::int64_t positionMs = 0;                // at the time `anchorTsMs`
  double rate = 1.0;
  std::optional<QString> controllerChatId;  // who drives it
  std::int64_t anchorTsMs = 0;

  bool isActive() const;
  bool isPlaying() const { return state == QStringLiteral("playing"); }
  // Where the video should be at a time.
  std::int64_t expectedPositionMs(std::int64_t nowMs) const;

  // The id of a video in what somebody pasted: an id or a link of the video site.
  static std::optional<QString> parseYoutubeId(const QString& text);

  // Throws when a value is of a wrong type or cannot be what it says.
  static SharedMediaSession fromJson(const kit::Json& json);
  kit::Json toJson() const;
  friend bool operator==(const SharedMediaSession&, const SharedMediaSession&) = default;
};

}  // namespace providers
