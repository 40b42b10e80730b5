#include "providers/meetings/personal_room.h"

#include "core/errors/api_exception.h"
#include "data/repositories/meeting_repository.h"
#include "providers/account/auth_notifier.h"
#include "providers/meetings/meetings_changed.h"

using namespace Qt::StringLiterals;

namespace providers {
namespace {

kit::Task<PersonalRoom> personalRoom(kit::Ref ref) {
  const QString id = ref.watch(personalMeetingIdProvider);
  if (id.isEmpty()) co_return std::nullopt;
  const auto repository = ref.read(data::meetingRepositoryProvider);
  const auto response = co_await repository->getMeetingById(id);
  co_return data::MeetingModel::fromResponse(response);
}

kit::Task<QList<data::LiveParticipant>> personalRoomRoster(kit::Ref ref) {
  const QString id = ref.watch(personalMeetingIdProvider);
  if (id.isEmpty()) co_return {};
  const auto repository = ref.read(data::meetingRepositoryProvider);
  co_return co_await repository->getLiveRoster(id);
}

// The number under which the room is from now on.
kit::Task<QString> moveRoom(std::shared_ptr<data::MeetingRepository> repository, QString newId) {
  QString refusal;
  try {
    const auto moved = co_await repository->changePersonalMeetingId(newId);
    co_return moved.meetingUuid;
  } catch (const std::exception& error) {
    refusal = QString::fromUtf8(error.what());
  }
  throw core::ApiException(refusal, std::nullopt, kit::Json{{"errors", {{"meetingId", refusal}}}});
}

}  // namespace

const kit::Provider<QString> personalMeetingIdProvider{
    "personalMeetingId", [](kit::Ref ref) {
      const auto user = ref.watch(authNotifierProvider).user();
      return user ? user->personalMeetingId.value_or(QString()) : QString();
    }};
const kit::AsyncProvider<PersonalRoom> personalRoomProvider{"personalRoom", personalRoom,
                                                            kit::Keep::whileUsed};
const kit::AsyncProvider<QList<data::LiveParticipant>> personalRoomRosterProvider{
    "personalRoomRoster", personalRoomRoster, kit::Keep::whileUsed};

kit::Task<> changePersonalRoom(const kit::Container& values,
                               std::shared_ptr<data::MeetingModel> held,
                               PersonalRoomChange change) {
  const auto repository = values.read(data::meetingRepositoryProvider);
  const auto account = values.holder(authNotifierProvider);
  // Whatever was changed is shown everywhere, also when a later call fails.
  const auto shown = qScopeGuard([&] {
    values.invalidate(personalRoomProvider);
    tellMeetingsChanged(values);
  });
  if (change.meetingId != held->meetingUuid) {
    held->meetingUuid = co_await moveRoom(repository, change.meetingId);
    co_await account->refreshUserProfile();
  }
  co_await repository->updateMeeting(held->meetingUuid, change.settings);
  if (change.participantsChat == participantsChat(*held)) co_return;
  const QString permission = change.participantsChat ? u"EVERYONE"_s : u"NO_ONE"_s;
  co_await repository->setChatPermission(held->meetingUuid, permission);
  held->chatPermission = permission;
}

}  // namespace providers
