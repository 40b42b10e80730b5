// Invites people to a meeting. Who could not be invited is remembered for the next attempt,
// wherever it is made.
#pragma once

#include "kit/state/container.h"
#include "kit/task.h"

namespace ui {

// Whom the user of the program wanted to invite to a meeting, and could not.
kit::Cell<QStringList> uninvited(const kit::state::Reader& values, const QString& meetingUuid);

// Throws what the service says against it. The people stay with the account that invites them: by
// now somebody else may be signed in.
kit::Task<> invite(kit::Container& values, QString account, QStringList emails,
                   QString meetingUuid);

}  // namespace ui
