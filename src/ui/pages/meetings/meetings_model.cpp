#include "meetings_model.h"

#include "core/errors/error_texts.h"
#include "core/utils/server_time.h"
#include "data/repositories/meeting_repository.h"
#include "l10n/dates.h"
#include "l10n/localization.h"
#include "platform/file_hand_over.h"
#include "providers/account/auth_notifier.h"
#include "providers/history/downloads.h"
#include "providers/history/meeting_files.h"
#include "providers/meetings/meeting_list.h"
#include "providers/meetings/meeting_order.h"
#include "providers/meetings/previous_sessions.h"
#include "ui/meeting_share/invitation.h"
#include "ui/meeting_share/share_dialog.h"
#include "ui/meeting_share/start_text.h"
#include "ui/navigation/open_page.h"
#include "ui/widgets/clipboard.h"

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace ui {

using data::MeetingModel;
using providers::MeetingRoleFilter;
using providers::MeetingRoomsTab;

MeetingsModel::MeetingsModel() : meetings_(keyOfMeeting, meetingColumns()) {}

void MeetingsModel::start() {
  started_ = true;
  // What "today" and "in 5 minutes" mean changes as time passes.
  minute_ = container().read(kit::clockProvider)->every(1min, [this] { refill(); });
  const auto again = [this](const auto&) { followList(); };
  PageModel::follow(providers::authNotifierProvider, again);
  PageModel::follow(providers::meetingRoomsTabProvider, again);
  // Other pages choose these, too.
  const auto narrowed = [this](const auto&) { refill(); };
  PageModel::follow(providers::meetingRoomsRoleProvider, narrowed);
  PageModel::follow(providers::meetingRoomsRangeProvider, narrowed);
  PageModel::follow(providers::meetingRoomsRecordingProvider, narrowed);
  PageModel::follow(providers::meetingRoomsTranscriptProvider, narrowed);
  PageModel::follow(providers::downloadsProvider,
                    [this](const QMap<QString, providers::DownloadProgress>& running) {
                      downloads_.clear();
                      for (const auto& [row, key] : fetching_.asKeyValueRange())
                        if (running.contains(key))
                          downloads_[row] = running[key].percent().value_or(0);
                      Q_EMIT downloadsChanged();
                    });
}

void MeetingsModel::followList() {
  const bool past = filter().tab == MeetingRoomsTab::previous;
  if (std::exchange(followsPast_, past) != past) {
    // Meetings to come never stand among the past ones, however long those take.
    meetings_.setRows({});
    highlight_.clear();
    startOver();
  }
  const auto filling = [this](const QList<MeetingModel>& all) { fill(all); };
  if (followsPast_)
    showList(providers::previousSessionsProvider, filling);
  else
    showList(providers::meetingListNotifierProvider, filling);
  Q_EMIT changed();
}

void MeetingsModel::fill(const QList<MeetingModel>& all) {
  const auto now = core::serverNow(*container().read(kit::clockProvider));
  const auto with = filter();
  const auto user = userId();
  const providers::DayGroups groups(with.tab, now);
  const auto row = [&](const MeetingModel& meeting) {
    const auto group = groups.of(meeting);
    const bool mine = user && meeting.isHost(user);
    return MeetingRow{meeting, with.tab, mine, group, dayOf(meeting, group), now};
  };
  const auto shown = providers::filteredMeetings(all, with, user, now);
  std::vector<const MeetingModel*> order;
  for (const auto& meeting : shown) order.push_back(&meeting);
  // Standing rooms may have begun long ago: each heading stands once.
  const auto groupOf = [&](const auto* meeting) { return groups.of(*meeting); };
  if (!narrow_) std::ranges::stable_sort(order, {}, groupOf);
  QList<MeetingRow> rows;
  rows.reserve(shown.size());
  for (const auto* meeting : order) rows += row(*meeting);
  meetings_.setRows(rows);
  const auto first = providers::highlightedMeeting(shown, with.tab, now);
  highlight_ = first ? meetingValues(row(*first)) : QVariantMap();
  lookFurther();
  Q_EMIT changed();
}

// What fits may have been held before what has come so far.
void MeetingsModel::lookFurther() {
  if (!filtered() || !hasMore()) return;
  const auto past = container().read(providers::previousSessionsProvider);
  const bool isEnough =
      !filter().range && meetings_.rows().size() >= providers::previousSessionsStep;
  if (past.isLoading() || past.error() || isEnough) return;
  readSessions(2 * container().read(providers::previousLimitProvider));
}

void MeetingsModel::readSessions(int limit) {
  awaitAnswer();
  container().set(providers::previousLimitProvider, limit);
}

QString MeetingsModel::dayOf(const MeetingModel& meeting, providers::DayGroup group) const {
  const auto texts = l10n::texts();
  switch (group) {
    case providers::DayGroup::today:
      return texts.chat_today();
    case providers::DayGroup::next:
      return followsPast_ ? texts.chat_yesterday() : texts.dash_tomorrow();
    case providers::DayGroup::others:
      return narrow_ ? startText(meeting, u"d MMMM"_s) : texts.meetings_others();
  }
  return {};
}

bool MeetingsModel::hasMore() const {
  if (!followsPast_) return false;
  const auto past = container().read(providers::previousSessionsProvider).data();
  return past && past->size() >= container().read(providers::previousLimitProvider) &&
         providers::mayReachBefore(*past, filter());
}

void MeetingsModel::loadMore() {
  readSessions(container().read(providers::previousLimitProvider) +
               providers::previousSessionsStep);
}

// --- What the list is narrowed to ---

std::optional<QString> MeetingsModel::userId() const {
  const auto user = container().read(providers::authNotifierProvider).user();
  return user ? std::optional(user->id) : std::nullopt;
}

providers::MeetingFilter MeetingsModel::filter() const {
  const auto& values = container();
  providers::MeetingFilter filter{.tab = values.read(providers::meetingRoomsTabProvider)};
  if (narrow_) {
    if (filter.tab != MeetingRoomsTab::recurring) filter.tab = MeetingRoomsTab::upcoming;
    const auto own = values.read(providers::mobileMeetingsFilterProvider(filter.tab));
    filter.role = own.role;
    filter.range = own.range;
    return filter;
  }
  filter.role = values.read(providers::meetingRoomsRoleProvider);
  filter.range = values.read(providers::meetingRoomsRangeProvider);
  filter.withRecording = values.read(providers::meetingRoomsRecordingProvider);
  filter.withTranscript = values.read(providers::meetingRoomsTranscriptProvider);
  return filter;
}

bool MeetingsModel::filtered() const {
  const auto with = filter();
  const bool past = with.tab == MeetingRoomsTab::previous;
  return with.role || with.range || (past && (with.withRecording || with.withTranscript));
}

void MeetingsModel::setNarrow(bool narrow) {
  if (std::exchange(narrow_, narrow) != narrow && started_) followList();
}

void MeetingsModel::setTab(int tab) {
  container().set(providers::meetingRoomsSelectedProvider, std::nullopt);
  container().set(providers::meetingRoomsTabProvider, MeetingRoomsTab(tab));
}

MeetingsModel::Role MeetingsModel::role() const {
  const auto role = filter().role;
  if (!role) return Role::Any;
  return *role == MeetingRoleFilter::host ? Role::Host : Role::Participant;
}

void MeetingsModel::setRole(Role role) {
  const auto next = role == Role::Any    ? std::nullopt
                    : role == Role::Host ? std::optional(MeetingRoleFilter::host)
                                         : std::optional(MeetingRoleFilter::participant);
  if (narrow_)
    setNarrowFilter({next, filter().range});
  else
    container().set(providers::meetingRoomsRoleProvider, next);
}

DateRange MeetingsModel::range() const {
  const auto range = filter().range;
  return range ? DateRange{range->first, range->last} : DateRange();
}

void MeetingsModel::setRange(const DateRange& range) {
  const auto next = range.start.isValid()
                        ? std::optional(providers::DayRange{range.start, range.end})
                        : std::nullopt;
  if (narrow_)
    setNarrowFilter({filter().role, next});
  else
    container().set(providers::meetingRoomsRangeProvider, next);
}

void MeetingsModel::setNarrowFilter(const providers::NarrowFilter& filter) {
  container().set(providers::mobileMeetingsFilterProvider(this->filter().tab), filter);
  refill();
}

void MeetingsModel::resetFilter() { setNarrowFilter({}); }

void MeetingsModel::setWithRecording(bool only) {
  container().set(providers::meetingRoomsRecordingProvider, only);
}

void MeetingsModel::setWithTranscript(bool only) {
  container().set(providers::meetingRoomsTranscriptProvider, only);
}

// --- The meeting that is looked at ---

const MeetingRow* MeetingsModel::find(const QString& rowKey) const {
  for (const auto& row : meetings_.rows())
    if (row.meeting.rowKey() == rowKey) return &row;
  return nullptr;
}

const MeetingRow* MeetingsModel::shownRow() const {
  const auto key = container().read(providers::meetingRoomsSelectedProvider);
  const auto* chosen = key ? find(*key) : nullptr;
  return chosen || meetings_.rows().isEmpty() ? chosen : &meetings_.rows().first();
}

QVariantMap MeetingsModel::shown() const {
  const auto* row = shownRow();
  return row ? meetingValues(*row) : QVariantMap();
}

QVariantList MeetingsModel::shownFacts() const {
  const auto* row = shownRow();
  return row ? meetingFacts(*row) : QVariantList();
}

bool MeetingsModel::selected() const {
  return container().read(providers::meetingRoomsSelectedProvider).has_value();
}

void MeetingsModel::select(const QString& rowKey) {
  container().set(providers::meetingRoomsSelectedProvider,
                  rowKey.isEmpty() ? std::nullopt : std::optional(rowKey));
  Q_EMIT changed();
}

// --- What is done with one ---

void MeetingsModel::copyLink(const QString& rowKey) {
  if (const auto* row = find(rowKey))
    copyToClipboard(invitationTo(row->meeting, {}).joinLink(),
                    l10n::texts().meeting_joinLinkCopied());
}

void MeetingsModel::share(const QString& rowKey) {
  if (const auto* row = find(rowKey)) showShareMeetingDialog(row->meeting);
}

void MeetingsModel::openChat(const QString& rowKey) {
  const auto* row = find(rowKey);
  if (!row) return;
  QVariantMap about{{u"title"_s, row->meeting.title}, {u"isHost"_s, row->mine}};
  if (row->meeting.sessionId) about[u"sessionId"_s] = QString::number(*row->meeting.sessionId);
  openPage(container(), u"/meetings/"_s + kit::encodeSegment(row->meeting.meetingUuid) + u"/chat"_s,
           about)
      .detach();
}

void MeetingsModel::download(const QString& rowKey) {
  if (fetching_.contains(rowKey))
    return container().holder(providers::downloadsProvider)->cancel(fetching_[rowKey]);
  if (const auto* row = find(rowKey))
    kit::spawn(fetchRecording(row->meeting), u"[meetings] fetching a recording"_s);
}

kit::Task<> MeetingsModel::fetchRecording(MeetingModel meeting) {
  const auto open = life();
  auto& values = container();
  const QString rowKey = meeting.rowKey();
  fetching_[rowKey] = QString();
  const auto over = qScopeGuard([&] {
    if (open) fetching_.remove(rowKey);
  });
  QList<data::Recording> recordings;
  QString failure;
  try {
    recordings =
        co_await values.read(data::meetingRepositoryProvider)->listRecordings(meeting.meetingUuid);
  } catch (const std::exception& error) {
    failure = core::apiErrorText(l10n::texts(), error);
  }
  if (!failure.isEmpty()) showAppToast(failure);
  if (!open || !failure.isEmpty()) co_return;
  if (meeting.sessionId)
    recordings.removeIf([&](const auto& made) { return made.sessionId != meeting.sessionId; });
  if (recordings.isEmpty()) {
    showAppToast(l10n::texts().meeting_sessionNoRecordings());
    co_return;
  }
  // Others may have failed, or are still being prepared.
  std::ranges::stable_partition(recordings, &data::Recording::available);
  auto recording = recordings.first();
  bool delivered = false;
  if (const auto address = providers::webAddressOf(recording, providers::RecordingUse::download)) {
    delivered = platform::openWebAddress(*address);
  } else {
    recording.name = meeting.title;
    fetching_[rowKey] = providers::downloadKey(recording);
    try {
      const auto path =
          co_await providers::downloadRecording(values, meeting.meetingUuid, recording);
      if (path) showSavedToast(*path);
      if (path && open) platform::showFolderOf(*path);
      delivered = true;
    } catch (const std::exception&) {
      // Whatever went wrong, the user can only try again.
    }
  }
  if (!delivered) showAppToast(l10n::texts().meeting_recordingActionFailed());
}

}  // namespace ui
