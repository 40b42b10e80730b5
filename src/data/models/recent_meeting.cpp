#include "data/models/recent_meeting.h"

#include "data/record.h"

namespace data {
namespace {

constexpr Field<RecentMeeting> recentFields[] = {
    required<&RecentMeeting::meetingUuid>, field<&RecentMeeting::publicJoinId>.orNull(),
    field<&RecentMeeting::title>,          required<&RecentMeeting::joinedAt>,
    field<&RecentMeeting::wasGuest>,       field<&RecentMeeting::guestDisplayName>.orNull(),
    field<&RecentMeeting::accountId>,
};

}  // namespace

RecentMeeting RecentMeeting::fromJson(const kit::Json& json) {
  return readRecord(json, recentFields);
}
kit::Json RecentMeeting::toJson() const { return writeRecord(*this, recentFields); }

QString RecentMeeting::encodeList(const QList<RecentMeeting>& meetings) {
  return kit::toJsonText(writeValue(meetings));
}

QList<RecentMeeting> RecentMeeting::decodeList(const QString& text) {
  QList<RecentMeeting> meetings;
  readValue("recent meetings", kit::parseJson(text).value_or(kit::Json()), meetings);
  return meetings;
}

QString RecentMeeting::displayId() const {
  return publicJoinId && !publicJoinId->isEmpty() ? *publicJoinId : meetingUuid;
}

}  // namespace data
