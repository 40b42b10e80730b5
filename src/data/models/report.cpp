#include "data/models/report.h"

#include <algorithm>

#include "data/record.h"

using namespace Qt::StringLiterals;

namespace data {
namespace {

using Row = MeetingReportRow;
constexpr Field<Row> rowFields[] = {
    field<&Row::serial>,
    field<&Row::sessionId>,
    field<&Row::meetingUuid>,
    field<&Row::topic>,
    field<&Row::hostName>,
    field<&Row::hostEmail>,
    serverTime<&Row::startTime>,
    serverTime<&Row::endTime>,
    count<&Row::participants>,
    count<&Row::durationMinutes>,
    count<&Row::totalParticipantMinutes>,
};

using Page = MeetingReportPage;
constexpr Field<Page> pageFields[] = {
    field<&Page::rows>,          field<&Page::page>,       field<&Page::size>,
    count<&Page::totalElements>, count<&Page::totalPages>,
};

using Person = ParticipantReportRow;
constexpr Field<Person> personFields[] = {
    field<&Person::serial>,         field<&Person::name>,
    field<&Person::email>,          serverTime<&Person::joinTime>,
    serverTime<&Person::leaveTime>, count<&Person::durationMinutes>,
    lenient<&Person::guest>,        lenient<&Person::inWaitingRoom>,
    count<&Person::sessions>,
};

}  // namespace

kit::QueryItems ReportFilter::toQuery(bool withPaging) const {
  kit::QueryItems query;
  if (from) query += {u"from"_s, from->toString(Qt::ISODate)};
  if (to) query += {u"to"_s, to->toString(Qt::ISODate)};
  if (const auto id = meetingId.trimmed(); !id.isEmpty()) query += {u"meetingId"_s, id};
  if (withPaging) {
    query += {u"page"_s, QString::number(page)};
    query += {u"size"_s, QString::number(size)};
  }
  return query;
}

MeetingReportRow MeetingReportRow::fromJson(const kit::Json& json) {
  return readRecord(json, rowFields);
}
MeetingReportPage MeetingReportPage::fromJson(const kit::Json& json) {
  return readRecord(json, pageFields);
}
ParticipantReportRow ParticipantReportRow::fromJson(const kit::Json& json) {
  return readRecord(json, personFields);
}

std::int64_t MeetingReportPage::lastShown() const {
  return std::max<std::int64_t>(0,
                                std::min<std::int64_t>(page * size + rows.size(), totalElements));
}

}  // namespace data
