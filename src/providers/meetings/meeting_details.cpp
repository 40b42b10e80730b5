#include "providers/meetings/meeting_details.h"

#include "data/repositories/meeting_repository.h"
#include "kit/tasks.h"
#include "providers/meetings/meetings_changed.h"

using namespace Qt::StringLiterals;

namespace providers {

const kit::Family<kit::NotifierProvider<MeetingDetailsNotifier>, QString>
    meetingDetailsNotifierProvider{"meetingDetails", kit::Keep::whileUsed};

MeetingDetailsState MeetingDetailsState::loaded(data::MeetingModel meeting,
                                                Participants participants) {
  MeetingDetailsState state(Kind::loaded);
  state.meeting_ = std::move(meeting);
  state.participants_ = std::move(participants);
  return state;
}

MeetingDetailsState MeetingDetailsState::error(QString message) {
  MeetingDetailsState state(Kind::error);
  state.message_ = std::move(message);
  return state;
}

MeetingDetailsState MeetingDetailsNotifier::build() {
  kit::spawn(loadFirst(), u"[meeting] loading the details"_s);
  return MeetingDetailsState::initial();
}

kit::Task<> MeetingDetailsNotifier::loadFirst() {
  const auto kept = self();
  co_await kit::nextTurn();
  if (alive()) co_await loadMeetingDetails();
}

std::shared_ptr<data::MeetingRepository> MeetingDetailsNotifier::repository() const {
  return ref().read(data::meetingRepositoryProvider);
}

kit::Task<> MeetingDetailsNotifier::loadMeetingDetails() {
  const auto kept = self();
  if (!state().isLoaded()) setState(MeetingDetailsState::loading());
  const auto meetings = repository();
  QString failure;
  try {
    auto meeting = meetings->getMeetingById(meetingUuid_);
    auto people = meetings->getParticipants(meetingUuid_);
    const auto response = co_await meeting;
    const auto participants = co_await people;
    if (alive())
      setState(
          MeetingDetailsState::loaded(data::MeetingModel::fromResponse(response), participants));
    co_return;
  } catch (const std::exception&) {
    failure = kit::currentErrorText();
  }
  if (alive() && !state().isLoaded()) setState(MeetingDetailsState::error(failure));
}

kit::Task<bool> MeetingDetailsNotifier::startMeeting() {
  return change(repository()->startMeeting(meetingUuid_));
}

kit::Task<bool> MeetingDetailsNotifier::stopMeeting() {
  return change(repository()->stopMeeting(meetingUuid_));
}

kit::Task<bool> MeetingDetailsNotifier::updateMeeting(data::MeetingUpdateRequest request) {
  return change(repository()->updateMeeting(meetingUuid_, request));
}

kit::Task<bool> MeetingDetailsNotifier::change(kit::Task<data::MeetingResponse> call) {
  const auto kept = self();
  try {
    const auto response = co_await call;
    if (!alive()) co_return true;
    setState(MeetingDetailsState::loaded(data::MeetingModel::fromResponse(response),
                                         state().participants()));
    tellMeetingsChanged(ref());
    co_return true;
  } catch (const std::exception&) {
    if (alive()) setState(MeetingDetailsState::error(kit::currentErrorText()));
  }
  co_return false;
}

kit::Task<bool> MeetingDetailsNotifier::removeParticipant(QString participantId) {
  const auto kept = self();
  try {
    co_await repository()->removeParticipant(meetingUuid_, participantId);
  } catch (const std::exception&) {
    if (alive()) setState(MeetingDetailsState::error(kit::currentErrorText()));
    co_return false;
  }
  if (alive()) co_await loadMeetingDetails();
  co_return true;
}

kit::Task<std::optional<QString>> MeetingDetailsNotifier::deleteMeeting() {
  const auto kept = self();
  try {
    co_await repository()->deleteMeeting(meetingUuid_);
    if (alive()) tellMeetingsChanged(ref());
    co_return std::nullopt;
  } catch (const std::exception&) {
    QString text = kit::currentErrorText();
    if (const auto at = text.indexOf(u"Exception: "); at >= 0) text.remove(at, 11);
    if (alive()) setState(MeetingDetailsState::error(text));
    co_return text;
  }
}

void MeetingDetailsNotifier::applyMediaPolicy(const MediaPolicy& policy) {
  if (!state().isLoaded()) return;
  data::MeetingModel meeting = *state().meeting();
  meeting.participantAudioOn = policy.audioOn.value_or(meeting.participantAudioOn);
  meeting.participantVideoOn = policy.videoOn.value_or(meeting.participantVideoOn);
  meeting.participantScreenShareOn =
      policy.screenShareOn.value_or(meeting.participantScreenShareOn);
  setState(MeetingDetailsState::loaded(std::move(meeting), state().participants()));
}

}  // namespace providers
