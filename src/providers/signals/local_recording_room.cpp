#include "providers/signals/local_recording_room.h"

#include "data/record.h"

namespace providers {
namespace {

using data::field;

struct Recorder {
  QString livekitIdentity;
  QString displayName;
};
constexpr data::Field<Recorder> recorderFields[] = {
    field<&Recorder::livekitIdentity>,
    field<&Recorder::displayName>,
};

struct Permitted {
  QString canonicalId;
};
constexpr data::Field<Permitted> permittedFields[] = {
    field<&Permitted::canonicalId>,
    data::unkept<Permitted, QString>("livekitIdentity"),
    data::unkept<Permitted, QString>("displayName"),
};

// The entries of a list that are objects; no list at all is an empty one.
QList<kit::Json> objectsIn(const kit::Json& snapshot, std::string_view key) {
  const auto* list = kit::member(snapshot, key);
  if (!list || list->is_null()) return {};
  if (!list->is_array()) throw data::RecordError(std::string(key) + " is no list");
  QList<kit::Json> objects;
  for (const auto& entry : *list)
    if (entry.is_object()) objects += entry;
  return objects;
}

}  // namespace

void LocalRecordingRoomNotifier::seed(const kit::Json& snapshot) {
  LocalRecordingRoomState next{.seeded = true};
  for (const auto& entry : objectsIn(snapshot, "recording")) {
    const auto recorder = data::readRecord(entry, recorderFields);
    if (!recorder.livekitIdentity.isEmpty())
      next.recorders[recorder.livekitIdentity] = recorder.displayName;
  }
  for (const auto& entry : objectsIn(snapshot, "permitted")) {
    const auto person = data::readRecord(entry, permittedFields);
    if (!person.canonicalId.isEmpty()) next.permitted[person.canonicalId] = {person.canonicalId};
  }
  setState(std::move(next));
}

void LocalRecordingRoomNotifier::permissionChanged(const LocalRecordingGrant& grant,
                                                   bool permitted) {
  auto next = state();
  next.seeded = true;
  if (permitted)
    next.permitted[grant.canonicalId] = grant;
  else
    next.permitted.remove(grant.canonicalId);
  setState(std::move(next));
}

void LocalRecordingRoomNotifier::recorderStarted(const QString& identity,
                                                 const QString& displayName) {
  auto next = state();
  next.seeded = true;
  next.recorders[identity] = displayName;
  setState(std::move(next));
}

void LocalRecordingRoomNotifier::recorderStopped(const QString& identity) {
  auto next = state();
  if (next.recorders.remove(identity) == 0) return;
  next.seeded = true;
  setState(std::move(next));
}

const kit::NotifierProvider<LocalRecordingRoomNotifier> localRecordingRoomProvider{
    "localRecordingRoom", kit::Keep::always};

}  // namespace providers
