// One meeting with its participants, as all screens of that meeting share it.
#pragma once

#include "data/models/meeting.h"
#include "data/models/meeting_requests.h"
#include "kit/state/notifier.h"
#include "kit/task.h"

namespace data {
class MeetingRepository;
}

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

// What participants may do; none leaves it as it is.
struct MediaPolicy {
  std::optional<bool> audioOn;
  std::optional<bool> videoOn;
  std::optional<bool> screenShareOn;
  friend bool operator==(const MediaPolicy&, const MediaPolicy&) = default;
};

// Loads by itself when it is first used. No call throws: a failure becomes the state's error, also
// in place of a loaded meeting; only a failed reload leaves that where it is.
class MeetingDetailsNotifier : public kit::Notifier<MeetingDetailsState> {
 public:
  explicit MeetingDetailsNotifier(QString meetingUuid) : meetingUuid_(std::move(meetingUuid)) {}

  kit::Task<> loadMeetingDetails();

  // Whether it worked.
  kit::Task<bool> startMeeting();
  kit::Task<bool> stopMeeting();  // for everyone
  kit::Task<bool> updateMeeting(data::MeetingUpdateRequest request);
  kit::Task<bool> removeParticipant(QString participantId);
  // None on success, else what to tell the user.
  kit::Task<std::optional<QString>> deleteMeeting();

  // Shows what the service has told already. Does nothing before the meeting is loaded.
  void applyMediaPolicy(const MediaPolicy& policy);

 protected:
  MeetingDetailsState build() override;

 private:
  kit::Task<> loadFirst();
  kit::Task<bool> change(kit::Task<data::MeetingResponse> call);
  std::shared_ptr<data::MeetingRepository> repository() const;

  const QString meetingUuid_;
};

// By the meeting's UUID.
extern const kit::Family<kit::NotifierProvider<MeetingDetailsNotifier>, QString>
    meetingDetailsNotifierProvider;

}  // namespace providers
