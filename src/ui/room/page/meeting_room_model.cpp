#include "meeting_room_model.h"

#include <QClipboard>
#include <QGuiApplication>

#include "kit/state/basics.h"
#include "kit/text.h"
#include "l10n/dates.h"
#include "l10n/localization.h"
#include "providers/app/app_router.h"
#include "providers/chat/chat_drafts.h"
#include "providers/chat/chat_notifier.h"
#include "providers/chat/chat_people.h"
#include "providers/devices/room_media_values.h"
#include "providers/realtime/websocket_provider.h"
#include "providers/room_session/attendance.h"
#include "providers/room_session/room_notifier.h"
#include "providers/room_session/room_reconnect_controller.h"
#include "providers/room_view/view_prefs.h"
#include "services/media/capture_exclusion.h"
#include "ui/room/kit/room_toasts.h"
#include "ui/room/layout/stage_choice.h"
#include "ui/widgets/modals.h"
#include "ui/widgets/toasts.h"

using namespace Qt::StringLiterals;
using providers::RoomPanel;

namespace ui {
namespace {

constexpr qreal toastsAboveBar = 84;
constexpr int longestTitle = 60;

// A new page opens before the old one is gone: toasts belong to the newest.
MeetingRoomModel* newest = nullptr;

QUrl dialog(const QString& name) { return partOfProgram(u"Room/"_s + name); }

}  // namespace

void MeetingRoomModel::start() {
  if (newest) newest->miniWindow_.reset();
  newest = this;
  container().set(providers::pipModeProvider, false);
  Toasts::instance().setBottomOffset(toastsAboveBar);
  connect(qGuiApp, &QGuiApplication::applicationStateChanged, this,
          [this](Qt::ApplicationState state) {
            if (page_ && state == Qt::ApplicationActive) page_->activated();
          });
  // The small window has no room for questions, and behind another program nobody reads them.
  connect(&Modals::instance(), &Modals::requested, this, [this] {
    makeRoom();
    if (miniWindow_) miniWindow_->comeIntoSight();
  });
  open();
  follow(providers::roomViewProvider, [this](const providers::RoomView& view) {
    view_ = view;
    refresh();
  });
  follow(providers::pipModeProvider, [this](bool mini) {
    mini_ = mini;
    if (!mini && miniWindow_) miniWindow_->exit();
    Toasts::instance().suppress(mini);
    refresh();
  });
  follow(providers::roomReconnectControllerProvider, [this](const auto&) { refresh(); });
  follow(providers::roomNotifierProvider, [](const providers::RoomState& room) {
    Toasts::instance().setOverlooked(room.isScreenShareEnabled());
  });
  follow(providers::attendingProvider, [this](bool attends) {
    awake_.reset();
    if (attends) awake_.emplace(l10n::texts().room_untitledMeeting());
  });
}

MeetingRoomModel::~MeetingRoomModel() {
  talkKey_.reset();
  page_.reset();
  stay();
  miniWindow_.reset();
  if (newest != this) return;
  newest = nullptr;
  container().set(providers::pipModeProvider, false);
  hideRoomActionToast();
  Toasts::instance().setBottomOffset(24);
  Toasts::instance().suppress(false);
  Toasts::instance().setOverlooked(false);
}

void MeetingRoomModel::setMeetingId(const QString& meetingId) {
  if (meetingId_ == meetingId) return;
  meetingId_ = meetingId;
  if (page_) open();
}

void MeetingRoomModel::open() {
  hideRoomActionToast();  // of the last meeting
  page_.reset();
  providers::RoomScreen& screen = *this;
  page_ = std::make_unique<providers::RoomPage>(container(), screen, meetingId_);
  followChat();
  refresh();
}

// The page says what was not sent when it is left. Nobody could read that once the window closes.
void MeetingRoomModel::followChat() {
  const auto drafts = providers::chatDrafts(container(), meetingId_);
  const auto chat = providers::chatNotifierProvider(meetingId_);
  const auto note = [this, drafts, chat](const auto*, const auto&) {
    const bool isOnline = container().read(providers::webSocketNotifierProvider).isConnected();
    unsentChat_.setThere(
        providers::hasUnsent(container().read(drafts), container().read(chat), isOnline));
  };
  chat_.clear();
  chat_.push_back(container().subscribe(drafts, note));
  chat_.push_back(container().subscribe(chat, note));
  chat_.push_back(
      container().subscribe(providers::webSocketNotifierProvider, note, kit::Fire::atOnceToo));
}

// --- What is shown ---

void MeetingRoomModel::refresh() {
  if (!page_) return;
  message_ = providers::roomMessage(l10n::texts(), page_->context.room(),
                                    container().read(providers::roomReconnectControllerProvider),
                                    container().read(providers::meetingEndReasonProvider),
                                    page_->flow.connectedAt().has_value());
  panels_.show(view_, meetingId_, page_->context.isHost());
  // The small window has no place for what is to say outside of a meeting.
  if (mini_ && !isLive()) return exitMini();
  if (mini_ && miniWindow_) miniWindow_->setTiles(countMiniTiles());
  if (!std::exchange(wasLive_, isLive()) && isLive() && miniWindow_) miniWindow_->meetingBegins();
  Q_EMIT changed();
}

QString MeetingRoomModel::endingText() const {
  const auto ending = page_ ? page_->events.ending() : std::nullopt;
  return ending ? providers::endingText(l10n::texts(), *ending) : QString();
}

bool MeetingRoomModel::leaveHasMenu() const {
  return page_ && page_->context.isHost() && page_->context.isMeetingStarted();
}

bool MeetingRoomModel::isLive() const { return page_ && page_->context.room().isLive(); }

// --- What the user does ---

// The small window comes and goes without a change of what is open.
void MeetingRoomModel::resized(bool wide, int places) {
  if (!mini_) container().holder(providers::roomViewProvider)->setWide(wide, places);
}

void MeetingRoomModel::leave() { kit::spawn(page_->leaving.leave(), u"[room] leaving"_s); }
void MeetingRoomModel::back() { kit::spawn(page_->leaving.goBack(), u"[room] going back"_s); }
void MeetingRoomModel::rejoin() { kit::spawn(page_->flow.rejoin(), u"[room] joining again"_s); }

void MeetingRoomModel::closePanel(int panel) {
  container().holder(providers::roomViewProvider)->close(static_cast<RoomPanel>(panel));
}

void MeetingRoomModel::setInSight(int panel, bool inSight) {
  container()
      .holder(providers::roomViewProvider)
      ->setInSight(static_cast<RoomPanel>(panel), inSight);
}

// --- The small window ---

void MeetingRoomModel::setWindow(QQuickWindow* window) {
  if (window_ == window) return;
  window_ = window;
  talkKey_.reset();
  miniWindow_.reset();
  if (!window) return;
  talkKey_ =
      std::make_unique<TalkKey>(*window, [this] { return page_ ? &page_->pushToTalk : nullptr; });
  if (!platform::MiniWindow::isPossible()) return;
  miniWindow_ = std::make_unique<platform::MiniWindow>(*window);
  connect(miniWindow_.get(), &platform::MiniWindow::leftBehind, this, &MeetingRoomModel::enterMini);
}

void MeetingRoomModel::enterMini() {
  const bool isHidden = container().read(services::captureExclusionProvider)->isInForce();
  if (mini_ || !page_ || !page_->context.room().allowsAutoPip(isHidden)) return;
  Modals::instance().leavePage();
  container().set(providers::pipModeProvider, true);
  miniWindow_->enter(countMiniTiles());
}

void MeetingRoomModel::exitMini() {
  // What follows is often said in a toast, and this change may be told to us after it.
  Toasts::instance().suppress(false);
  container().set(providers::pipModeProvider, false);
}

// For a question: a sheet would come back above it.
void MeetingRoomModel::makeRoom() {
  if (!mini_) return;
  if (view_.sheet) closePanel(static_cast<int>(*view_.sheet));
  exitMini();
}

void MeetingRoomModel::openChat() {
  const auto view = container().holder(providers::roomViewProvider);
  if (const auto caller = providers::privateCaller(container(), meetingId_))
    view->keepChatWith(*caller);
  view->open(RoomPanel::chat);
  if (window_) window_->raise();
}

int MeetingRoomModel::countMiniTiles() const {
  const auto visible = room_layout::visibleUnderViewPrefs(
      page_->context.room().participants(), container().read(providers::roomViewPrefsProvider),
      container().read(providers::currentScreenSharerProvider));
  return static_cast<int>(visible.size());
}

// --- What the page asks ---

// The small window has room near its top only, and keeps it longer there: the user looks elsewhere.
void MeetingRoomModel::showToast(const QString& text, std::chrono::milliseconds time) {
  if (Toasts::instance().isSuppressed()) return showRoomActionToast({.message = text});
  showAppToast(text, static_cast<int>(time.count()));
}

void MeetingRoomModel::queueToast(const QString& text, std::chrono::milliseconds time,
                                  const QString& toCopy) {
  Toasts::Action copy;
  if (!toCopy.isEmpty())
    copy = {l10n::texts().chat_copy(), [toCopy] { QGuiApplication::clipboard()->setText(toCopy); }};
  // He may read it first on the way into the next meeting, which often has the same title, and must
  // not take it for that one.
  const QString title =
      page_ ? kit::plainLine(page_->context.knownTitle(), longestTitle) : QString();
  const bool needsTitle = toCopy.isEmpty() && !title.isEmpty();
  const auto now = container().read(kit::clockProvider)->now();
  // The day first: a sentence turns around with a foreign name at its beginning.
  const QString which = l10n::listed({l10n::dayAndTimeText(now, u"MMMd"_s), title});
  Toasts::instance().show(text, static_cast<int>(time.count()), copy,
                          needsTitle ? which + u": "_s + text : QString());
}

void MeetingRoomModel::showNotice(providers::RoomNotice notice) {
  const auto action = [](std::optional<providers::RoomNotice::Action>& one) {
    return one ? std::optional(RoomToast::Action{one->label, std::move(one->run)}) : std::nullopt;
  };
  showRoomActionToast({.message = notice.text,
                       .primary = action(notice.primary),
                       .secondary = action(notice.secondary),
                       .subject = notice.subject,
                       .holds = std::move(notice.holds)});
}

void MeetingRoomModel::reviewNotices() { RoomToasts::instance().review(); }

void MeetingRoomModel::showMessage(const QString& title, const QString& text) {
  showAppNotice(title, text, ModalCause::Itself);
}

kit::Task<MeetingRoomModel::LeaveAnswer> MeetingRoomModel::chooseHostLeave() {
  const kit::Completer<LeaveAnswer> answer;
  leaveAnswer_ = answer;
  makeRoom();  // a link from outside may ask, too
  Q_EMIT leaveMenuWanted();
  co_return co_await answer;
}

void MeetingRoomModel::answer(LeaveAnswer action) {
  if (const auto waiting = std::exchange(leaveAnswer_, std::nullopt)) waiting->complete(action);
}

kit::Task<bool> MeetingRoomModel::confirmLeave() {
  const auto answer = co_await kit::arrival(Modals::instance().show(dialog(u"LeaveDialog"_s)));
  co_return answer && answer->toBool();
}

kit::Task<bool> MeetingRoomModel::confirmUnsavedBoard() {
  const auto texts = l10n::texts();
  const auto answer = co_await kit::arrival(
      showAppConfirm(texts.room_whiteboardCloseTitle(), texts.room_whiteboardCloseUnsaved(),
                     texts.room_whiteboardClose(), AppModalKind::Destructive, ModalCause::Itself));
  co_return answer.value_or(std::nullopt) == true;
}

kit::Task<std::optional<bool>> MeetingRoomModel::confirmTakeover(QString text) {
  const QVariantMap properties{{u"body"_s, text}};
  const auto answer = co_await kit::arrival(
      Modals::instance().show(dialog(u"TakeoverDialog"_s), properties, false));
  co_return answer ? std::optional(answer->toBool()) : std::nullopt;
}

kit::Task<std::optional<QString>> MeetingRoomModel::askPasscode() {
  const QVariantMap properties{{u"meetingId"_s, meetingId_}};
  const auto answer = co_await kit::arrival(
      Modals::instance().show(dialog(u"PasscodeDialog"_s), properties, false));
  co_return answer ? std::optional(answer->toString()) : std::nullopt;
}

bool MeetingRoomModel::closeCover() {
  const auto router = container().read(providers::appRouterProvider);
  if (router->pages().back().match.route->asksBeforeExit) return false;
  router->pop();
  return true;
}

kit::Task<> MeetingRoomModel::leaveMiniWindow() {
  exitMini();
  co_return;
}

}  // namespace ui
