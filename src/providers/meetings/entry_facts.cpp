#include "providers/meetings/entry_facts.h"

#include "data/repositories/meeting_repository.h"
#include "kit/log.h"
#include "providers/account/auth_notifier.h"

using namespace Qt::StringLiterals;

namespace providers {
namespace {

using Repository = std::shared_ptr<data::MeetingRepository>;

void apply(EntryFacts& facts, const data::MeetingModel& meeting,
           const std::optional<QString>& userId) {
  facts.isKnown = true;
  facts.meetingUuid = meeting.meetingUuid;
  if (meeting.isRecurringRoom) facts.seriesId = meeting.seriesPublicId.value_or(QString());
  facts.title = meeting.title.trimmed();
  facts.passcode = meeting.meetingPassword;
  facts.isHost = meeting.isHost(userId);
  facts.isStarted = meeting.status == data::MeetingStatus::started;
  if (meeting.isRecurringRoom && !facts.isStarted) facts.opensAt = meeting.nextOccurrence;
  facts.hasWaitingRoom = meeting.waitingRoomEnabled;
  facts.hasPasscode = meeting.isPasswordProtected;
  facts.microphoneAllowed = facts.isHost || meeting.participantAudioOn;
  facts.cameraAllowed = facts.isHost || meeting.participantVideoOn;
  facts.screenShareAllowed = facts.isHost || meeting.participantScreenShareOn;
}

kit::Task<EntryFacts> load(Repository repository, std::optional<QString> userId,
                           QString meetingId) {
  // Both at once.
  auto joinability = repository->checkJoinability(meetingId);
  auto lookup = repository->validateJoinToken(meetingId);
  EntryFacts facts;
  facts.blockReason = co_await joinability;
  try {
    const auto response = co_await lookup;
    apply(facts, data::MeetingModel::fromResponse(response), userId);
  } catch (const std::exception&) {
    kit::logInfo(u"[join] the meeting's facts are not known: "_s + kit::currentErrorText());
  }
  co_return facts;
}

}  // namespace

kit::Task<EntryFacts> loadEntryFacts(const kit::state::Reader& values, QString meetingId) {
  const auto user = values.read(authNotifierProvider).user();
  return load(values.read(data::meetingRepositoryProvider),
              user ? std::optional(user->id) : std::nullopt, std::move(meetingId));
}

}  // namespace providers
