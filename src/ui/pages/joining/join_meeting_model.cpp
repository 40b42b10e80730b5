#include "join_meeting_model.h"

#include "config/env_config.h"
#include "core/utils/deep_link_utils.h"
#include "data/repositories/livekit_repository.h"
#include "kit/state/basics.h"
#include "platform/file_hand_over.h"
#include "providers/account/auth_notifier.h"
#include "providers/app/app_router.h"
#include "providers/joining/guest.h"
#include "providers/joining/join_values.h"
#include "providers/meetings/meeting_actions.h"
#include "providers/meetings/meeting_lookup.h"
#include "storage/storage_service.h"
#include "ui/meeting_entry/early_start.h"
#include "ui/meeting_entry/open_pre_meeting.h"
#include "ui/meeting_entry/start_failure.h"

using namespace Qt::StringLiterals;
using core::DeepLinkUtils;

namespace ui {
namespace {

using Texts = l10n::AppLocalizations;

Message textOf(providers::LookupFailure failure) {
  using enum providers::LookupFailure;
  switch (failure) {
    case cancelled:
      return &Texts::meeting_hasBeenCancelled;
    case noAnswer:
      return &Texts::meeting_serviceUnreachable;
    case notFound:
      break;
  }
  return &Texts::meeting_notFoundCheckId;
}

QString meetingIn(const QString& idOrLink) {
  return DeepLinkUtils::extractMeetingId(idOrLink).value_or(idOrLink.trimmed());
}

}  // namespace

JoinMeetingModel::JoinMeetingModel()
    : meetingId_(required(&Texts::meeting_meetingIdRequired)),
      name_([this](const QString& text) -> Message {
        if (!asksName()) return nullptr;
        const QString name = text.trimmed();
        return name.isEmpty()    ? &Texts::meeting_nameRequired
               : name.size() < 2 ? &Texts::meeting_nameMinChars
                                 : nullptr;
      }),
      passcode_([this](const QString& text) -> Message {
        const bool missing = meeting_ && meeting_->isPasswordProtected && text.trimmed().isEmpty();
        return missing ? &Texts::meeting_passwordRequired : nullptr;
      }) {
  // What is known belongs to the meeting that was typed before.
  connect(&meetingId_, &FormField::textChanged, this, [this] {
    if (DeepLinkUtils::isInvitation(meetingId_.text())) return choose(meetingId_.text());
    chosen_ = meetingIn(meetingId_.text());
    if (busy() || !meeting_) return;
    meeting_.reset();
    passcode_.setText({});
    error_ = nullptr;
    Q_EMIT changed();
  });
  connect(&passcode_, &FormField::textChanged, this, &JoinMeetingModel::changed);
}

// --- What the page shows ---

bool JoinMeetingModel::isSignedIn() const {
  return container().read(providers::authNotifierProvider).isAuthenticated();
}

bool JoinMeetingModel::asksName() const { return begun_ && !isSignedIn(); }

bool JoinMeetingModel::asksPasscode() const {
  return token_.isEmpty() || !passcode_.trimmed().isEmpty() ||
         (meeting_ && meeting_->isPasswordProtected);
}

bool JoinMeetingModel::isHost() const {
  const auto user = container().read(providers::authNotifierProvider).user();
  return meeting_ && user && meeting_->isHost(user->id);
}

bool JoinMeetingModel::isStarted() const {
  return meeting_ && meeting_->status == data::MeetingStatus::started;
}

bool JoinMeetingModel::offersHostSignIn() const {
  return error_ && meeting_ && !isStarted() && !isSignedIn();
}

// --- The beginning ---

void JoinMeetingModel::start() {
  fillIn();
  // Right after the program's start it is not known yet who is here.
  follow(providers::authNotifierProvider, [this](const providers::AuthState& account) {
    if (!begun_ && !account.isInitial() && !account.isLoading()) {
      begun_ = true;
      kit::spawn(begin(), u"[join] opening the page"_s);
    }
    Q_EMIT changed();
  });
}

void JoinMeetingModel::fillIn() {
  const auto passcode = DeepLinkUtils::decodePasscode(linkedPasscode_);
  passcode_.setText(passcode
                        ? *passcode
                        : DeepLinkUtils::extractMeetingPassword(token_).value_or(prefillPasscode_));
  meetingId_.setText(token_.isEmpty() ? prefillId_
                                      : DeepLinkUtils::extractMeetingId(token_).value_or(token_));
}

kit::Task<> JoinMeetingModel::begin() {
  if (asksName()) fillInRememberedName();
  if (meetingId_.text().isEmpty()) co_return;
  // Who has not been here before tells his name first; nothing is wrong yet.
  if (asksName() && name_.trimmed().isEmpty())
    Q_EMIT name_.focusWanted();
  else if (rejoin_)
    co_await find();
  else
    co_await run();
}

void JoinMeetingModel::fillInRememberedName() {
  const auto storage = container().read(services::storageServiceProvider);
  if (name_.text().isEmpty()) name_.setText(storage->guestName());
}

void JoinMeetingModel::takeRecent(const QString& meetingId, const QString& guestName) {
  choose(meetingId);
  if (asksName() && name_.trimmed().isEmpty()) name_.setText(guestName.trimmed());
}

// --- Joining ---

void JoinMeetingModel::submit() {
  if (begun_ && !busy()) kit::spawn(run(), u"[join] joining"_s);
}

kit::Task<> JoinMeetingModel::run() {
  const auto open = life();
  const bool found = co_await find();
  if (!found || !open) co_return;
  if (starts()) {
    co_await startMeeting();
  } else if (meeting_->status == data::MeetingStatus::ended) {
    tellName();
    showWaitingRoom(container(), meeting_->meetingUuid);  // which knows whether it is over
  } else {
    co_await enter();
  }
}

// What a link says goes to the fields it belongs to. Another meeting's passcode does not stay: it
// would count as a wrong try.
void JoinMeetingModel::choose(const QString& idOrLink) {
  const QString before = chosen_;
  const QString passcode = DeepLinkUtils::extractMeetingPassword(idOrLink).value_or(QString());
  meetingId_.setText(meetingIn(idOrLink));
  const bool isOther = !before.isEmpty() && before != chosen_;
  if (!passcode.isEmpty() || isOther) passcode_.setText(passcode);
}

kit::Task<bool> JoinMeetingModel::find() {
  const auto open = life();
  if (busy() || !checkAll({&meetingId_, &name_, &passcode_})) co_return false;
  searching_ = true;
  error_ = nullptr;
  choose(meetingId_.text());
  Q_EMIT changed();

  const auto result = co_await providers::lookUpMeeting(container(), meetingId_.text());
  if (!open) co_return false;
  searching_ = false;
  meeting_ = result.meeting;
  if (!meeting_) error_ = textOf(result.failure);
  Q_EMIT changed();
  co_return !error_;
}

std::optional<QString> JoinMeetingModel::neededPasscode() const {
  return meeting_->isPasswordProtected ? std::optional(passcode_.trimmed()) : std::nullopt;
}

void JoinMeetingModel::tellName() {
  if (asksName()) providers::enterAsGuest(container(), meeting_->meetingUuid, name_.trimmed());
}

kit::Task<> JoinMeetingModel::enter() {
  const auto open = life();
  // Only now it is known whether the meeting has a passcode.
  if (!checkAll({&meetingId_, &name_, &passcode_})) co_return;
  tellName();
  if (const auto typed = neededPasscode()) {
    entering_ = true;
    Q_EMIT changed();
    const auto rooms = container().read(data::liveKitRepositoryProvider);
    const auto [check, passcode] = co_await rooms->verifyPasscode(meeting_->meetingUuid, *typed);
    if (!open) co_return;
    entering_ = false;
    if (check == data::PasscodeCheck::ok)
      passcode_.setText(passcode);
    else
      error_ = check == data::PasscodeCheck::lockedOut ? &Texts::meeting_passwordLockedOut
                                                       : &Texts::meeting_passwordIncorrect;
    Q_EMIT changed();
    if (error_) co_return;
  }
  leadOn();
}

kit::Task<> JoinMeetingModel::startMeeting() {
  const auto open = life();
  entering_ = true;
  Q_EMIT changed();
  const auto clock = container().read(kit::clockProvider);
  const bool sure = co_await confirmEarlyStartIfNeeded(clock, *meeting_);
  if (!open) co_return;
  QString failure;
  if (sure) {
    const auto actions = container().read(providers::meetingActionsProvider);
    try {
      co_await actions->startMeeting(meeting_->meetingUuid);
    } catch (const std::exception&) {
      failure = kit::currentErrorText();
    }
    if (!open) co_return;
  }
  entering_ = false;
  Q_EMIT changed();
  if (!failure.isEmpty())
    showStartFailure(failure);
  else if (sure)
    leadOn();
}

void JoinMeetingModel::leadOn() {
  const auto way = providers::joinValuesProvider(meeting_->meetingUuid);
  container().set(way, {.guestName = asksName() ? std::optional(name_.trimmed()) : std::nullopt,
                        .title = meeting_->title.trimmed(),
                        .passcode = neededPasscode(),
                        .isNewGuest = container().read(way).isNewGuest});
  showPreMeeting(container(), meeting_->meetingUuid);
}

// --- Other ways ---

void JoinMeetingModel::scan() {
  if (!busy()) kit::spawn(scanCode(), u"[join] scanning a code"_s);
}

kit::Task<> JoinMeetingModel::scanCode() {
  const auto open = life();
  const auto router = container().read(providers::appRouterProvider);
  const QVariant scanned = co_await router->push(u"/join-by-code"_s);
  if (!open || scanned.toString().isEmpty()) co_return;
  choose(scanned.toString());
  co_await run();
}

void JoinMeetingModel::signIn() {
  const QString meeting = meeting_ ? meeting_->meetingUuid : meetingIn(meetingId_.text());
  if (!meeting.isEmpty())
    container().set(providers::pendingJoinProvider,
                    providers::PendingJoin{meeting, passcode_.trimmed()});
  container().read(providers::appRouterProvider)->push(u"/login"_s).detach();
}

void JoinMeetingModel::openTerms() const {
  platform::openWebAddress(config::EnvConfig::current().legalPagesBaseUrl +
                           u"/terms-and-conditions.html"_s);
}

void JoinMeetingModel::openPrivacyPolicy() const {
  platform::openWebAddress(config::EnvConfig::current().legalPagesBaseUrl +
                           u"/privacy-policy.html"_s);
}

}  // namespace ui
