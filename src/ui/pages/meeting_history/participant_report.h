// Who took part in a meeting, as a dialog of the reports.
#pragma once

#include <optional>

#include <QString>

namespace ui {

// Of one session, or of the whole meeting.
void showParticipantReportDialog(const QString& meetingUuid,
                                 std::optional<std::int64_t> sessionId = {},
                                 const std::optional<QString>& title = {});

}  // namespace ui
