// The signed-in user's meetings, as all lists share them.
#pragma once

#include "core/utils/sync_gate.h"
#include "data/models/meeting.h"
#include "kit/state/async_value.h"
#include "kit/state/notifier.h"

namespace providers {

// Loads by itself when it is first used, and again after every change this program makes and with
// each new connection.
class MeetingListNotifier : public kit::Notifier<kit::AsyncValue<QList<data::MeetingModel>>> {
 public:
  // Does nothing soon after the last time, unless forced. Who asks while it runs shares it. Throws
  // what went wrong; a list that is shown stays.
  kit::Task<> sync(bool force = false);

 protected:
  Value build() override;

 private:
  kit::Task<> load(bool force);
  kit::Task<> loadAgain(bool force);
  kit::Task<> fetch();

  std::optional<core::SyncGate> gate_;  // from the first build on
};

extern const kit::NotifierProvider<MeetingListNotifier> meetingListNotifierProvider;

// Grows whenever the service has told the meetings, also when they are the same.
extern const kit::Cell<int> meetingListReadsProvider;

}  // namespace providers
