#include "more_menu.h"

#include "kit/state/basics.h"
#include "l10n/localization.h"
#include "providers/account/auth_notifier.h"
#include "providers/devices/room_media_values.h"
#include "providers/joining/join_values.h"
#include "providers/meetings/meeting_details.h"
#include "providers/recording/cloud_recording.h"
#include "providers/rights/effective_host.h"
#include "providers/rights/rights.h"
#include "providers/room_session/room_notifier.h"
#include "providers/signals/recording_transition.h"
#include "providers/whiteboard/whiteboard_controller.h"
#include "record_entry.h"
#include "share_video_model.h"
#include "ui/meeting_entry/early_start.h"
#include "ui/meeting_share/share_dialog.h"
#include "ui/pages/whiteboard/closing_whiteboard.h"
#include "ui/room/kit/room_toasts.h"
#include "ui/room/participant_menu/display_name_dialog.h"
#include "ui/widgets/modals.h"
#include "ui/widgets/toasts.h"

using namespace Qt::StringLiterals;

namespace ui {

using providers::RoomPanel;

namespace {

QString picture(const QString& name) { return u"assets/icons/room/"_s + name + u".svg"_s; }

QString currentDisplayName(const kit::Container& values, const QString& meetingId) {
  QStringList names;
  const auto room = values.read(providers::roomNotifierProvider);
  if (const auto* const self = room.localParticipant()) names += self->name;
  names += values.read(providers::joinValuesProvider(meetingId)).guestName.value_or(QString());
  if (const auto user = values.read(providers::authNotifierProvider).user())
    names += {user->fullName(), user->username};
  for (const QString& name : names)
    if (const QString known = name.trimmed(); !known.isEmpty()) return known;
  return {};
}

}  // namespace

void MoreMenu::start() {
  followAll(providers::roomNotifierProvider, providers::roomViewProvider,
            providers::currentScreenSharerProvider, providers::effectiveHostProvider,
            providers::mayProvider(providers::Act::shareScreen),
            providers::mayProvider(providers::Act::rename),
            providers::meetingDetailsNotifierProvider(meetingId()),
            providers::whiteboardNotifierProvider(meetingId()),
            providers::recordControlProvider(meetingId()), providers::recordingUiActiveProvider,
            providers::recordingBusyProvider, providers::localRecordingControllerProvider);
}

void MoreMenu::setCompact(bool compact) {
  compact_ = compact;
  if (isStarted()) refresh();
}

// --- The list ---

QList<MoreMenu::Item> MoreMenu::itemsOf(bool compact) {
  using enum Item;
  const QList<Item> items{settings,    invite, playVideo, whiteboard, meetingOptions,
                          meetingInfo, record, line,      rename,     startMeeting};
  return compact ? QList<Item>{share, react, changeView} + items : items;
}

MenuList MoreMenu::makeList() {
  MenuList list;
  for (const Item item : itemsOf(compact_))
    if (isOffered(item)) add(item, list);
  return list;
}

bool MoreMenu::isOffered(Item item) const {
  const auto& values = container();
  switch (item) {
    case Item::changeView:
      return !values.read(providers::currentScreenSharerProvider);
    case Item::playVideo:
    case Item::whiteboard:
      return values.read(providers::effectiveHostProvider);
    case Item::meetingOptions:
      return values.read(providers::roomNotifierProvider).isHost();
    case Item::record:
      return values.read(providers::recordControlProvider(meetingId())).offered;
    case Item::line:
    case Item::startMeeting: {
      const auto meeting =
          meetingOf(values.read(providers::meetingDetailsNotifierProvider(meetingId())));
      return values.read(providers::roomNotifierProvider).isHost() &&
             !(meeting && meeting->status == data::MeetingStatus::started);
    }
    default:
      return true;
  }
}

void MoreMenu::add(Item item, MenuList& list) {
  const auto texts = l10n::texts();
  switch (item) {
    case Item::changeView: {
      const auto view = container().holder(providers::roomViewProvider);
      const bool gallery =
          container().read(providers::roomViewProvider).mode == providers::StageMode::grid;
      return list.add(gallery ? texts.room_speakerView() : texts.room_gridView(),
                      [view] { view->toggleMode(); },
                      {.icon = picture(gallery ? u"speaker_view"_s : u"grid_view"_s)});
    }
    case Item::react:
      return list.add(texts.room_react(), [this] { Q_EMIT reactionsWanted(); },
                      {.icon = picture(u"react"_s)});
    case Item::share: {
      const bool sharing = container().read(providers::roomNotifierProvider).isScreenShareEnabled();
      return list.add(sharing ? texts.room_stopSharing() : texts.room_shareScreen(),
                      [this] { Q_EMIT shareWanted(); },
                      {.icon = picture(u"screen_share"_s),
                       .barred = !sharing && isBarred(providers::Act::shareScreen),
                       .highlighted = sharing});
    }
    case Item::playVideo:
      return list.add(texts.room_playVideo(), [this] { ShareVideoModel::ask(meetingId()); },
                      {.icon = picture(u"play_video"_s)});
    case Item::settings:
      return addPanel(RoomPanel::settings, texts.settingsTitle(), u"device_settings"_s, list);
    case Item::invite:
      return list.add(texts.room_shareMeeting(), [this] { showShareMeetingDialog(meetingId()); },
                      {.icon = picture(u"share_meeting"_s)});
    case Item::whiteboard:
      return addWhiteboard(list);
    case Item::meetingOptions:
      return addPanel(RoomPanel::meetingOptions, texts.room_meetingOption(), u"meeting_option"_s,
                      list);
    case Item::meetingInfo:
      return addPanel(RoomPanel::meetingInfo, texts.room_meetingInfo(), u"meeting_info"_s, list);
    case Item::record:
      return addRecording(list);
    case Item::line:
      return list.line();
    case Item::rename:
      return list.add(
          texts.room_changeDisplayName(),
          [this] { perform(changeName(), l10n::texts().room_unableToUpdateDisplayName()); },
          {.icon = picture(u"change_display_name"_s), .barred = isBarred(providers::Act::rename)});
    case Item::startMeeting:
      return list.add(
          texts.room_startMeeting(),
          [this] { perform(startMeeting(), l10n::texts().room_unableToStartMeeting()); },
          {.icon = u"play-circle"_s});
  }
}

void MoreMenu::addPanel(RoomPanel panel, const QString& text, const QString& icon, MenuList& list) {
  const auto view = container().holder(providers::roomViewProvider);
  list.add(text, [view, panel] { view->toggle(panel); }, {.icon = picture(icon)});
}

// --- Whiteboard ---

void MoreMenu::addWhiteboard(MenuList& list) {
  const auto texts = l10n::texts();
  const auto whiteboard = providers::whiteboardNotifierProvider(meetingId());
  const auto board = container().read(whiteboard);
  const bool open = board.isOpen();
  list.add(open ? texts.room_whiteboardClose() : texts.room_whiteboardOpen(),
           [this, whiteboard, open] {
             if (open)
               perform(closeWhiteboard(container(), meetingId()), {});
             else if (!container().holder(whiteboard)->open())
               showAppToast(l10n::texts().room_connectingRealtime());
           },
           {.icon = picture(u"white_board"_s),
            .enabled = board.closing != providers::WbClosing::running,
            .highlighted = open});
}

// --- Recording ---

void MoreMenu::addRecording(MenuList& list) {
  const auto& values = container();
  const auto control = values.read(providers::recordControlProvider(meetingId()));
  const bool active = values.read(providers::recordingUiActiveProvider);
  const auto entry = recordEntry(control, {active, values.read(providers::recordingBusyProvider)},
                                 values.read(providers::localRecordingControllerProvider));
  const auto run = [this, record = !entry.running,
                    local = control.location == providers::RecordingLocation::local] {
    if (local)
      container()
          .holder(providers::localRecordingControllerProvider)
          ->change(record, meetingId(), [](const QString& text) { showAppToast(text); })
          .detach();
    else
      changeCloudRecording(record).detach();
  };
  list.add(entry.text, run,
           {.icon = picture(u"record"_s), .enabled = entry.enabled, .highlighted = entry.running});
}

kit::Task<> MoreMenu::changeCloudRecording(bool record) const {
  const auto open = life();
  const QString refusal =
      co_await providers::changeCloudRecording(container(), meetingId(), record);
  if (!open) co_return;
  if (!refusal.isEmpty()) co_return showAppToast(refusal);
  const auto texts = l10n::texts();
  const auto isUnderWay = [&values = container()] {
    return values.read(providers::recordingBusyProvider);
  };
  if (isUnderWay())
    showRoomActionToast(
        {.message = record ? texts.room_recordingStarting() : texts.room_recordingStopping(),
         .holds = isUnderWay});
}

// --- Meeting and name ---

kit::Task<> MoreMenu::startMeeting() const {
  const auto open = life();
  const auto details = container().holder(providers::meetingDetailsNotifierProvider(meetingId()));
  if (const auto meeting = meetingOf(details->state())) {
    const auto clock = container().read(kit::clockProvider);
    const bool sure = co_await confirmEarlyStartIfNeeded(clock, *meeting);
    if (!open || !sure) co_return;
  }
  const bool started = co_await details->startMeeting();
  if (open && !started) showAppToast(l10n::texts().room_unableToStartMeeting());
}

kit::Task<> MoreMenu::changeName() const {
  const auto open = life();
  demand(container(), providers::Act::rename);
  const QString current = currentDisplayName(container(), meetingId());
  const QString name = co_await askDisplayName(current);
  if (!open || name.isEmpty() || name == current) co_return;
  co_await container().holder(providers::roomNotifierProvider)->updateDisplayName(name);
  if (open) showAppToast(l10n::texts().room_displayNameUpdated());
}

}  // namespace ui
