// A meeting that was joined on this device, as it is remembered there.
#pragma once

#include <optional>

#include "data/wire_value.h"

namespace data {

struct RecentMeeting {
  QString meetingUuid;
  std::optional<QString> publicJoinId;  // what people type to join
  QString title = QStringLiteral("Unknown Meeting");
  kit::Instant joinedAt;
  bool wasGuest = true;
  std::optional<QString> guestDisplayName;
  std::optional<QString> accountId;  // who was there; none for a guest

  static RecentMeeting fromJson(const kit::Json& json);
  kit::Json toJson() const;

  // The stored list as one text. Reading throws when any entry is damaged.
  static QString encodeList(const QList<RecentMeeting>& meetings);
  static QList<RecentMeeting> decodeList(const QString& text);

  QString displayId() const;

  friend bool operator==(const RecentMeeting&, const RecentMeeting&) = default;
};

}  // namespace data
