// One meeting with its participants, as all screens of that meeting share it.
#pragma once

#include "data/models/meeting.h"
#include "kit/state/notifier.h"
#include "kit/task.h"

namespace providers {

class MeetingDetailsState {
 public:
  using Participants = QList<data::ParticipantResponse>;

  static MeetingDetailsState initial() { return MeetingDetailsState(Kind::initial); }
  static MeetingDetailsState loading() { return MeetingDetailsState(Kind::loading); }
  static MeetingDetailsState loaded(data::MeetingModel meeting, Participants participants);
  static MeetingDetailsState error(QString message);

  bool isInitial() const { return kind_ == Kind::initial; }
  bool isLoading() const { return kind_ == Kind::loading; }
  bool isLoaded() const { return kind_ == Kind::loaded; }
  bool isError() const { return kind_ == Kind::error; }

  // None and empty unless loaded.
  const std::optional<data::MeetingModel>& meeting() const { return meeting_; }
  const Participants& participants() const { return participants_; }
  const QString& message() const { return message_; }

  friend bool operator==(const MeetingDetailsState&, const MeetingDetailsState&) = default;

 private:
  enum class Kind { initial, loading, loaded, error };
  explicit MeetingDetailsState(Kind kind) : kind_(kind) {}

  Kind kind_;
  std::optional<data::MeetingModel> meeting_;
  Participants participants_;
  QString message_;
};

class MeetingDetailsNotifier : public kit::Notifier<MeetingDetailsState> {
 public:
  explicit MeetingDetailsNotifier(QString meetingUuid) : meetingUuid_(std::move(meetingUuid)) {}

  // Never fails. A loaded meeting stays on screen meanwhile, and also when this does not work.
  kit::Task<> loadMeetingDetails();

 protected:
  MeetingDetailsState build() override;

 private:
  kit::Task<> loadFirst();

  const QString meetingUuid_;
};

// By the meeting's UUID.
extern const kit::Family<kit::NotifierProvider<MeetingDetailsNotifier>, QString>
    meetingDetailsNotifierProvider;

}  // namespace providers
