#include "providers/meetings/meeting_details.h"

#include "data/repositories/meeting_repository.h"
#include "kit/tasks.h"
#include "providers/meetings/lost_answers.h"
#include "providers/meetings/meetings_changed.h"

using namespace Qt::StringLiterals;

namespace providers {

const kit::Family<kit::NotifierProvider<MeetingDetailsNotifier>, QString>
    meetingDetailsNotifierProvider{"meetingDetails", kit::Keep::whileUsed};

std::optional<data::MeetingModel> meetingOf(const kit::AsyncValue<MeetingWithPeople>& details) {
  if (!details.hasData()) return std::nullopt;
  return details.data()->meeting;
}

MeetingDetailsNotifier::Value MeetingDetailsNotifier::build() {
  kit::spawn(loadFirst(), u"[meeting] loading the details"_s);
  return std::exchange(begun_, true) ? state().reloading() : Value();
}

kit::Task<> MeetingDetailsNotifier::loadFirst() {
  const auto kept = self();
  co_await kit::nextTurn();
  if (alive()) co_await loadMeetingDetails();
}

void MeetingDetailsNotifier::failed() {
  if (alive()) setState(Value::ofError(std::current_exception(), state()));
}

std::shared_ptr<data::MeetingRepository> MeetingDetailsNotifier::repository() const {
  return ref().read(data::meetingRepositoryProvider);
}

kit::Task<> MeetingDetailsNotifier::loadMeetingDetails() {
  const auto kept = self();
  setState(state().reloading());
  const auto meetings = repository();
  try {
    auto meeting = meetings->getMeetingById(meetingUuid_);
    auto people = meetings->getParticipants(meetingUuid_);
    const auto response = co_await meeting;
    const auto participants = co_await people;
    if (alive())
      setState(Value::ofData({data::MeetingModel::fromResponse(response), participants}));
  } catch (const std::exception&) {
    failed();
  }
}

kit::Task<bool> MeetingDetailsNotifier::startMeeting() {
  return change(
      startedOrEnded(ref(), meetingUuid_, true, repository()->startMeeting(meetingUuid_)));
}

kit::Task<bool> MeetingDetailsNotifier::stopMeeting() {
  return change(
      startedOrEnded(ref(), meetingUuid_, false, repository()->stopMeeting(meetingUuid_)));
}

kit::Task<bool> MeetingDetailsNotifier::updateMeeting(data::MeetingChange wanted) {
  return change(repository()->updateMeeting(meetingUuid_, std::move(wanted)));
}

kit::Task<bool> MeetingDetailsNotifier::change(kit::Task<data::MeetingResponse> call) {
  const auto kept = self();
  const auto used = ref().keepSelf();
  try {
    const auto response = co_await call;
    if (!alive()) co_return true;
    auto details = state().data().value_or(MeetingWithPeople());
    details.meeting = data::MeetingModel::fromResponse(response);
    setState(Value::ofData(std::move(details)));
    tellMeetingsChanged(ref());
    co_return true;
  } catch (const std::exception&) {
    failed();
  }
  co_return false;
}

kit::Task<bool> MeetingDetailsNotifier::removeParticipant(QString participantId) {
  const auto kept = self();
  const auto used = ref().keepSelf();
  try {
    co_await repository()->removeParticipant(meetingUuid_, participantId);
  } catch (const std::exception&) {
    failed();
    co_return false;
  }
  if (alive()) {
    tellMeetingsChanged(ref());
    co_await loadMeetingDetails();
  }
  co_return true;
}

kit::Task<std::optional<QString>> MeetingDetailsNotifier::deleteMeeting() {
  const auto kept = self();
  const auto used = ref().keepSelf();
  try {
    co_await deleted(ref(), meetingUuid_, repository()->deleteMeeting(meetingUuid_));
    if (alive()) tellMeetingsChanged(ref());
    co_return std::nullopt;
  } catch (const std::exception&) {
    failed();
    QString text = kit::currentErrorText();
    if (const auto at = text.indexOf(u"Exception: "); at >= 0) text.remove(at, 11);
    co_return text;
  }
}

void MeetingDetailsNotifier::applyMediaPolicy(const MediaPolicy& policy) {
  if (!state().hasData()) return;
  MeetingWithPeople details = *state().data();
  auto& meeting = details.meeting;
  meeting.participantAudioOn = policy.audioOn.value_or(meeting.participantAudioOn);
  meeting.participantVideoOn = policy.videoOn.value_or(meeting.participantVideoOn);
  meeting.participantScreenShareOn =
      policy.screenShareOn.value_or(meeting.participantScreenShareOn);
  setState(Value::ofData(std::move(details)));
}

}  // namespace providers
