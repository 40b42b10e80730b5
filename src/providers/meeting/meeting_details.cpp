#include "providers/meeting/meeting_details.h"

#include "data/repositories/meeting_repository.h"
#include "kit/tasks.h"

using namespace Qt::StringLiterals;

namespace providers {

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

kit::Task<> MeetingDetailsNotifier::loadMeetingDetails() {
  const auto kept = self();
  if (!state().isLoaded()) setState(MeetingDetailsState::loading());
  const auto repository = ref().read(data::meetingRepositoryProvider);
  QString failure;
  try {
    auto meeting = repository->getMeetingById(meetingUuid_);
    auto people = repository->getParticipants(meetingUuid_);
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

const kit::Family<kit::NotifierProvider<MeetingDetailsNotifier>, QString>
    meetingDetailsNotifierProvider{"meetingDetails", kit::Keep::whileUsed};

}  // namespace providers
