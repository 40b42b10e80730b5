// When a meeting begins, for whatever shows it.
#pragma once

#include <QString>

#include "data/models/meeting.h"

namespace ui {

// In a date form such as "d MMM, y"; a room without set times says so instead.
QString startText(const data::MeetingModel& meeting, const QString& form);

}  // namespace ui
