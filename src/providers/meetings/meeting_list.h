// The signed-in user's meetings, as all lists share them.
#pragma once

#include "core/utils/sync_gate.h"
#include "data/models/meeting.h"
#include "kit/state/notifier.h"

namespace providers {

class MeetingListState {
 public:
  using Meetings = QList<data::MeetingModel>;

  static MeetingListState initial() { return MeetingListState(Kind::initial); }
  static MeetingListState loading() { return MeetingListState(Kind::loading); }
  // `syncing` while it loads anew with this list on screen.
  static MeetingListState loaded(Meetings meetings, bool syncing = false);
  static MeetingListState error(QString message);

  bool isInitial() const { return kind_ == Kind::initial; }
  bool isLoading() const { return kind_ == Kind::loading; }
  bool isLoaded() const { return kind_ == Kind::loaded; }
  bool isError() const { return kind_ == Kind::error; }
  bool isSyncing() const { return syncing_; }

  const Meetings& meetings() const { return meetings_; }  // empty unless loaded
  const QString& message() const { return message_; }

  friend bool operator==(const MeetingListState&, const MeetingListState&) = default;

 private:
  enum class Kind { initial, loading, loaded, error };
  explicit MeetingListState(Kind kind) : kind_(kind) {}

  Kind kind_;
  Meetings meetings_;
  bool syncing_ = false;
  QString message_;
};

// Loads by itself when it is first used, and again after every change this program makes.
class MeetingListNotifier : public kit::Notifier<MeetingListState> {
 public:
  // Does nothing soon after the last time, unless forced. Who asks while it runs shares it. Throws
  // what went wrong; a list that is shown stays.
  kit::Task<> sync(bool force = false);
  kit::Task<> refresh() { return sync(true); }

 protected:
  MeetingListState build() override;

 private:
  kit::Task<> loadFirst();
  kit::Task<> loadAgain();
  kit::Task<> fetch();

  std::optional<core::SyncGate> gate_;
  bool fetching_ = false;
  bool outdated_ = false;  // something has changed since the running fetch began
};

extern const kit::NotifierProvider<MeetingListNotifier> meetingListNotifierProvider;

}  // namespace providers
