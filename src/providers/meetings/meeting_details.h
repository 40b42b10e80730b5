// One meeting with its participants, as all screens of that meeting share it.
#pragma once

#include "data/models/meeting.h"
#include "data/models/meeting_requests.h"
#include "kit/state/async_value.h"
#include "kit/state/notifier.h"
#include "kit/task.h"

namespace data {
class MeetingRepository;
}

namespace providers {

struct MeetingWithPeople {
  data::MeetingModel meeting;
  QList<data::ParticipantResponse> participants;
  friend bool operator==(const MeetingWithPeople&, const MeetingWithPeople&) = default;
};

// The meeting as it is known, if it is.
std::optional<data::MeetingModel> meetingOf(const kit::AsyncValue<MeetingWithPeople>& details);

// What participants may do; none leaves it as it is.
struct MediaPolicy {
  std::optional<bool> audioOn;
  std::optional<bool> videoOn;
  std::optional<bool> screenShareOn;
  friend bool operator==(const MediaPolicy&, const MediaPolicy&) = default;
};

// Loads by itself when it is first used. No call throws: a failure becomes the state's error,
// beside the meeting that is known already. A call that has begun ends, and its change is told to
// the lists, also when the last screen closes meanwhile.
class MeetingDetailsNotifier : public kit::Notifier<kit::AsyncValue<MeetingWithPeople>> {
 public:
  explicit MeetingDetailsNotifier(QString meetingUuid) : meetingUuid_(std::move(meetingUuid)) {}

  kit::Task<> loadMeetingDetails();

  // Whether it worked.
  kit::Task<bool> startMeeting();
  kit::Task<bool> stopMeeting();  // for everyone
  kit::Task<bool> updateMeeting(data::MeetingChange wanted);
  kit::Task<bool> removeParticipant(QString participantId);
  // None on success, else what to tell the user.
  kit::Task<std::optional<QString>> deleteMeeting();

  // Shows what the service has told already. Does nothing before the meeting is loaded.
  void applyMediaPolicy(const MediaPolicy& policy);

 protected:
  Value build() override;

 private:
  kit::Task<> loadFirst();
  void failed();  // inside a catch block
  kit::Task<bool> change(kit::Task<data::MeetingResponse> call);
  std::shared_ptr<data::MeetingRepository> repository() const;

  const QString meetingUuid_;
  bool begun_ = false;
};

// By the meeting's UUID.
extern const kit::Family<kit::NotifierProvider<MeetingDetailsNotifier>, QString>
    meetingDetailsNotifierProvider;

}  // namespace providers
