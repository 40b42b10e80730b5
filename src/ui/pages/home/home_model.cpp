#include "home_model.h"

#include "core/utils/server_time.h"
#include "l10n/dates.h"
#include "l10n/localization.h"
#include "providers/account/auth_notifier.h"
#include "providers/meetings/meeting_list.h"
#include "providers/meetings/meeting_order.h"
#include "ui/meeting_share/start_text.h"

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace ui {
namespace {

// Standing rooms can be entered by their host at any time, so they are never only to be joined.
bool isLive(const data::MeetingModel& meeting) {
  const bool standing =
      meeting.isRecurringRoom && (meeting.noFixedTime || meeting.nextOccurrence.has_value());
  return meeting.status == data::MeetingStatus::started && !standing;
}

QString hours(const data::MeetingModel& meeting) {
  const auto form = u"hh:mm a"_s;
  const auto start = providers::effectiveStart(meeting);
  const auto end = meeting.effectiveEnd();
  if (!start) return {};
  const QString begin = l10n::dateText(*start, form);
  return end ? begin + u" - "_s + l10n::dateText(*end, form) : begin;
}

}  // namespace

QList<KeyedListModel<HomeModel::Row>::Column> HomeModel::columns() {
  const auto of = [](auto get) {
    return [get](const Row& row) { return QVariant(std::invoke(get, row.meeting)); };
  };
  return {{"meetingUuid", of(&data::MeetingModel::meetingUuid)},
          {"title", of(&data::MeetingModel::title)},
          {"joinId", of(&data::MeetingModel::publicJoinId)},
          {"day", of([](const auto& meeting) { return startText(meeting, u"d MMM, y"_s); })},
          {"hours", of(hours)},
          {"startTime", of([](const auto& meeting) { return startText(meeting, u"h:mm a"_s); })},
          {"mine", &Row::mine},
          {"live", of(isLive)},
          {"running",
           of([](const auto& meeting) { return meeting.status == data::MeetingStatus::started; })}};
}

HomeModel::HomeModel()
    : meetings_([](const Row& row) { return row.meeting.rowKey(); }, columns()) {}

void HomeModel::start() {
  follow(providers::authNotifierProvider, [this](const providers::AuthState& account) {
    if (!account.user()) return;
    user_ = account.user();
    refill();
    Q_EMIT changed();
  });
  showList(providers::meetingListNotifierProvider, [this](const auto& all) {
    const auto now = core::serverNow(*container().read(kit::clockProvider));
    const auto id = user_ ? std::optional(user_->id) : std::nullopt;
    QList<Row> rows;
    for (const auto& meeting : providers::homeUpcomingMeetings(all, now))
      rows += Row{meeting, id && meeting.isHost(id)};
    meetings_.setRows(rows);
  });
  now_ = container().read(kit::clockProvider)->now().toLocal().toDateTime();
  Q_EMIT clockChanged();
  ticking_ = container().read(kit::clockProvider)->every(1s, [this] { tick(); });
  // Without a number of his own the user's room has no way in.
  if (user_ && personalMeetingId().isEmpty())
    kit::spawn([](auto account) -> kit::Task<> { co_await account->refreshUserProfile(); }(
                                    container().holder(providers::authNotifierProvider)),
               u"[home] reading the profile"_s);
}

void HomeModel::tick() {
  const auto now = container().read(kit::clockProvider)->now().toLocal().toDateTime();
  const auto minute = [](const QDateTime& time) { return time.toString(u"yyyyMMddhhmm"_s); };
  if (minute(std::exchange(now_, now)) == minute(now)) return;
  refill();
  Q_EMIT clockChanged();
}

void HomeModel::languageChanged() {
  ListPageModel::languageChanged();
  Q_EMIT clockChanged();
}

QString HomeModel::halfOfDay() const { return l10n::halfOfDayText(now_.time()); }
QString HomeModel::clock() const {
  const QString text = l10n::dateText(now_, u"jm"_s);
  const QString half = halfOfDay();
  return half.isEmpty() ? text : QString(text).remove(half).trimmed();
}
QString HomeModel::date() const { return l10n::dateText(now_, u"EEEE, MMMM d, y"_s); }
QString HomeModel::today() const {
  return l10n::listed({l10n::texts().chat_today(), l10n::dateText(now_, u"d MMM yyyy"_s)});
}

}  // namespace ui
