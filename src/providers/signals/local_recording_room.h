// Who in the meeting records on a device of his own, and who besides the hosts may.
#pragma once

#include <QMap>

#include "kit/json.h"
#include "kit/state/notifier.h"

namespace providers {

struct LocalRecordingGrant {
  QString canonicalId;
  friend bool operator==(const LocalRecordingGrant&, const LocalRecordingGrant&) = default;
};

struct LocalRecordingRoomState {
  QMap<QString, QString> recorders;              // names by media identity
  QMap<QString, LocalRecordingGrant> permitted;  // by canonical id
  bool seeded = false;                           // something is known
  friend bool operator==(const LocalRecordingRoomState&, const LocalRecordingRoomState&) = default;
};

class LocalRecordingRoomNotifier : public kit::Notifier<LocalRecordingRoomState> {
 public:
  // From MeetingRepository::localRecordingState. Throws when it is not what it should be; then
  // nothing changes.
  void seed(const kit::Json& snapshot);

  void permissionChanged(const LocalRecordingGrant& grant, bool permitted);
  void recorderStarted(const QString& identity, const QString& displayName);
  void recorderStopped(const QString& identity);
  void clear() { setState({}); }

 protected:
  LocalRecordingRoomState build() override { return {}; }
};

extern const kit::NotifierProvider<LocalRecordingRoomNotifier> localRecordingRoomProvider;

}  // namespace providers
