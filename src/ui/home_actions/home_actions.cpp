#include "ui/home_actions/home_actions.h"

#include "config/brand_config.h"
#include "core/errors/error_texts.h"
#include "core/utils/deep_link_utils.h"
#include "core/utils/server_time.h"
#include "data/failure.h"
#include "data/repositories/meeting_repository.h"
#include "kit/state/basics.h"
#include "l10n/localization.h"
#include "platform/file_hand_over.h"
#include "providers/account/auth_notifier.h"
#include "providers/app/app_router.h"
#include "providers/app/server_config_provider.h"
#include "providers/meetings/meeting_actions.h"
#include "providers/meetings/meeting_details.h"
#include "providers/meetings/meeting_list.h"
#include "providers/meetings/meetings_changed.h"
#include "providers/meetings/previous_sessions.h"
#include "providers/meetings/rooms_page_choices.h"
#include "ui/home_actions/room_invitation.h"
#include "ui/meeting_entry/early_start.h"
#include "ui/meeting_entry/open_pre_meeting.h"
#include "ui/meeting_entry/start_failure.h"
#include "ui/navigation/open_page.h"
#include "ui/widgets/clipboard.h"
#include "ui/widgets/modals.h"
#include "ui/widgets/progress_dialog.h"
#include "ui/widgets/toasts.h"

using namespace Qt::StringLiterals;

namespace ui {
namespace {

// Whether somebody is on his way into a meeting as its host.
const kit::Cell<bool> enteringProvider{"meetingStartRuns", false};

data::MeetingCreateRequest instantMeeting(kit::Instant now) {
  data::MeetingCreateRequest request;
  request.title = l10n::texts().home_instantMeetingName();
  request.scheduledStartTime = now;
  request.scheduledEndTime = now + std::chrono::hours(1);
  request.maxParticipants = 100;
  request.recordingLocation = u"CLOUD"_s;
  request.participantAudioOn = true;
  request.hostVideoOn = true;
  request.participantVideoOn = true;
  request.participantScreenShareOn = true;
  request.instant = true;
  return request;
}

// For the instant meeting that has not been started yet.
const kit::Provider<providers::MeetingTry> instantTryProvider{
    "instantMeetingTry", [](kit::Ref) { return providers::MeetingTry(); }, kit::Keep::session};

kit::Task<data::MeetingModel> startedAtOnce(kit::Container& values) {
  const auto actions = values.read(providers::meetingActionsProvider);
  const auto tries = values.read(instantTryProvider);
  const auto now = core::serverNow(*values.read(kit::clockProvider));
  const auto created = co_await actions->createMeeting(instantMeeting(now), tries);
  const auto started = co_await actions->startMeeting(created.meetingUuid);
  tries.forget();
  co_return started;
}

// What is usually done at once says that it is being done only when the service takes its time.
class Patience {
 public:
  template <typename Life>
  Patience(kit::Container& values, Life open)
      : waiting_(values.read(kit::clockProvider)->after(std::chrono::seconds(1), [this, open] {
          if (open) shown_ = ProgressDialog::show();
        })) {}
  Patience(const Patience&) = delete;

 private:
  std::shared_ptr<ProgressDialog> shown_;
  kit::Timer waiting_;
};

}  // namespace

// --- Into a meeting as its host ---

void HomeActions::enterOnce(Step step, const QString& meetingUuid) {
  kit::Container& values = container();
  if (values.read(enteringProvider)) return;
  values.set(enteringProvider, true);
  kit::spawn(
      [](kit::Container& values, kit::Task<> entering) -> kit::Task<> {
        const auto over = qScopeGuard([&] { values.set(enteringProvider, false); });
        co_await entering;
      }(values, (this->*step)(meetingUuid)),
      u"[home] starting a meeting"_s);
}

void HomeActions::startInstantMeeting() { enterOnce(&HomeActions::enterInstantMeeting); }
void HomeActions::startPersonalRoom() { enterOnce(&HomeActions::enterPersonalRoom); }

// The own room and past meetings may be in no list: their time has come.
void HomeActions::startMeeting(const QString& meetingUuid) {
  if (const auto meeting = find(meetingUuid)) return startMeeting(*meeting);
  enterOnce(&HomeActions::enterScheduledMeeting, meetingUuid);
}

void HomeActions::startMeeting(const data::MeetingModel& meeting) {
  kit::spawn(askAndStart(meeting), u"[home] starting a meeting"_s);
}

kit::Task<> HomeActions::askAndStart(data::MeetingModel meeting) {
  const auto open = life();
  const QString meetingUuid = meeting.meetingUuid;
  const bool sure =
      co_await confirmEarlyStartIfNeeded(container().read(kit::clockProvider), std::move(meeting));
  if (open && sure) enterOnce(&HomeActions::enterScheduledMeeting, meetingUuid);
}

kit::Task<> HomeActions::enterInstantMeeting(QString) {
  return enterWhenStarted(startedAtOnce(container()),
                          [](const QString&) { return l10n::texts().home_couldNotStartMeeting(); });
}

kit::Task<> HomeActions::enterPersonalRoom(QString) {
  const auto actions = container().read(providers::meetingActionsProvider);
  return enterWhenStarted(actions->startPersonalMeeting(), [](const QString& failure) {
    const auto texts = l10n::texts();
    return texts.home_couldNotStartPersonalRoom(core::apiErrorText(texts, failure));
  });
}

kit::Task<> HomeActions::enterWhenStarted(kit::Task<data::MeetingModel> starting,
                                          QString (*wordsFor)(const QString& failure)) {
  const auto open = life();
  auto& values = container();
  const auto progress = ProgressDialog::show();
  QString failure;
  try {
    const auto started = co_await starting;
    if (open) openPreMeeting(values, started.meetingUuid, true);
    co_return;
  } catch (const std::exception& error) {
    failure = QString::fromUtf8(error.what());
  }
  if (open) showStartFailure(failure, wordsFor(failure));
}

kit::Task<> HomeActions::enterScheduledMeeting(QString meetingUuid) {
  const auto open = life();
  auto& values = container();
  const auto details = providers::meetingDetailsNotifierProvider(meetingUuid);
  // The meeting's state lives as long as the call.
  const auto kept = values.keep(details);
  const Patience patience(values, open);
  const bool started = co_await values.holder(details)->startMeeting();
  if (!open) co_return;
  if (started) {
    openPreMeeting(values, meetingUuid, true);
    co_return;
  }
  // It may have been changed or deleted elsewhere.
  providers::tellMeetingsChanged(values);
  showStartFailure(values.read(details).errorText(), l10n::texts().home_couldNotStartMeeting());
}

// --- As a guest, and to other pages ---

void HomeActions::joinMeeting(const QString& meetingUuid) {
  openPreMeeting(container(), meetingUuid);
}

void HomeActions::openJoin() {
  container().read(providers::appRouterProvider)->push(u"/guest-join"_s).detach();
}

void HomeActions::scanQrCode() { kit::spawn(scan(), u"[home] scanning a code"_s); }

kit::Task<> HomeActions::scan() {
  const auto open = life();
  const auto router = container().read(providers::appRouterProvider);
  const QVariant scanned = co_await router->push(u"/join-by-code"_s);
  const QString text = scanned.toString();
  if (!open || text.isEmpty()) co_return;
  using Links = core::DeepLinkUtils;
  router
      ->push(u"/guest-join"_s,
             QVariantMap{
                 {u"prefillId"_s, Links::extractMeetingId(text).value_or(text)},
                 {u"prefillPassword"_s, Links::extractMeetingPassword(text).value_or(QString())}})
      .detach();
}

void HomeActions::scheduleMeeting() { openPage(container(), u"/meetings/create"_s).detach(); }

void HomeActions::editMeeting(const QString& meetingUuid) {
  const auto user = container().read(providers::authNotifierProvider).user();
  if (user && user->personalMeetingId == meetingUuid)
    openPage(container(), u"/personal-room/settings"_s).detach();
  else
    openPage(container(), u"/meetings/create"_s, meetingUuid).detach();
}

void HomeActions::openMeeting(const QString& meetingUuid) {
  openPage(container(), u"/meetings/"_s + kit::encodeSegment(meetingUuid)).detach();
}

void HomeActions::openRecordings() {
  auto& values = container();
  values.set(providers::meetingRoomsTabProvider, providers::MeetingRoomsTab::previous);
  values.set(providers::meetingRoomsRecordingProvider, true);
  values.set(providers::meetingRoomsTranscriptProvider, false);
  values.read(providers::appRouterProvider)->go(u"/meetings"_s);
}

// --- The own room ---

std::optional<data::UserModel> HomeActions::owner() const {
  auto user = container().read(providers::authNotifierProvider).user();
  if (user && !user->personalMeetingId.value_or(QString()).isEmpty()) return user;
  showAppToast(l10n::texts().home_personalRoomUnavailable());
  return std::nullopt;
}

void HomeActions::openPersonalRoom() {
  if (!owner()) return;
  auto& values = container();
  const auto router = values.read(providers::appRouterProvider);
  if (!isWindowWide()) {
    router->push(u"/personal-room"_s).detach();
    return;
  }
  values.set(providers::meetingRoomsTabProvider, providers::MeetingRoomsTab::personalRoom);
  router->go(u"/meetings"_s);
}

void HomeActions::copyMeetingId() {
  if (const auto user = owner())
    copyToClipboard(*user->personalMeetingId, l10n::texts().meeting_meetingIdCopied());
}

void HomeActions::copyInvitation() {
  if (const auto user = owner())
    kit::spawn(copyInvitationOf(*user), u"[home] copying the invitation"_s);
}

void HomeActions::sendInvitation() {
  if (const auto user = owner())
    kit::spawn(sendInvitationOf(*user), u"[home] sending the invitation"_s);
}

kit::Task<QString> HomeActions::invitation(data::UserModel user, InvitationLength length) {
  auto& values = container();
  const auto repository = values.read(data::meetingRepositoryProvider);
  const Patience patience(values, life());
  std::optional<data::MeetingModel> room;
  try {
    const auto response = co_await repository->getMeetingById(*user.personalMeetingId);
    room = data::MeetingModel::fromResponse(response);
  } catch (const std::exception&) {
    // The link and the number work without it.
  }
  co_return roomInvitationText(l10n::texts(), user, room,
                               values.read(providers::dialInNumbersProvider), length);
}

kit::Task<> HomeActions::copyInvitationOf(data::UserModel user) {
  const auto open = life();
  const QString text = co_await invitation(std::move(user), InvitationLength::full);
  if (open) copyToClipboard(text, l10n::texts().home_invitationCopied());
}

kit::Task<> HomeActions::sendInvitationOf(data::UserModel user) {
  const auto open = life();
  const QString text = co_await invitation(std::move(user), InvitationLength::brief);
  if (!open) co_return;
  const auto texts = l10n::texts();
  const QString subject = texts.shareInvitationSubject(config::BrandConfig::current().appName);
  sendText(subject, text, texts.home_invitationCopied());
}

void HomeActions::sendText(const QString& subject, const QString& text,
                           const QString& messageIfCopied) {
  writing_.run([&] { return writeOrCopy(subject, text, messageIfCopied); },
               u"[home] writing an e-mail"_s);
}

kit::Task<> HomeActions::writeOrCopy(QString subject, QString text, QString message) {
  const auto open = life();
  const bool isWritten = co_await platform::writeEmail(subject, text);
  if (open && !isWritten) copyToClipboard(text, message);
}

void HomeActions::copyText(const QString& text, const QString& message) {
  copyToClipboard(text, message);
}

// --- The end of a meeting ---

std::optional<data::MeetingModel> HomeActions::find(const QString& meetingUuid) const {
  const auto meetings = container().read(providers::meetingListNotifierProvider).data();
  if (!meetings) return std::nullopt;
  const auto found = std::ranges::find(*meetings, meetingUuid, &data::MeetingModel::meetingUuid);
  return found == meetings->end() ? std::nullopt : std::optional(*found);
}

void HomeActions::deleteMeeting(const QString& meetingUuid, bool past) {
  kit::spawn(askAndDelete(meetingUuid, past), u"[home] deleting a meeting"_s);
}

kit::Task<> HomeActions::askAndDelete(QString meetingUuid, bool past) {
  const auto open = life();
  auto& values = container();
  const auto texts = l10n::texts();
  const auto meeting = find(meetingUuid);
  const auto held = past ? values.read(providers::previousSessionsProvider).data() : std::nullopt;
  // Earlier ones may not have come yet.
  const bool mayHaveOthers =
      held && (held->size() >= values.read(providers::previousLimitProvider) ||
               std::ranges::count(*held, meetingUuid, &data::MeetingModel::meetingUuid) > 1);
  const bool severalDates = mayHaveOthers || (meeting && meeting->isRecurringRoom);
  const auto answer = co_await kit::arrival(showAppConfirm(
      texts.meeting_deleteMeeting(),
      severalDates ? texts.meeting_deleteSeriesConfirm() : texts.meeting_deleteConfirm(),
      texts.commonDelete(), AppModalKind::Destructive));
  if (!open || !answer || !answer->value_or(false)) co_return;
  const auto details = providers::meetingDetailsNotifierProvider(meetingUuid);
  const auto kept = values.keep(details);
  const Patience patience(values, open);
  const auto failure = co_await values.holder(details)->deleteMeeting();
  if (failure) providers::tellMeetingsChanged(values);
  if (open && !failure) Q_EMIT deleted(meetingUuid);
  showAppToast(!failure             ? l10n::texts().meeting_deleted()
               : failure->isEmpty() ? l10n::texts().home_actionFailed()
                                    : core::apiErrorText(l10n::texts(), *failure));
}

}  // namespace ui
