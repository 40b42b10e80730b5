#include "recent_meetings_menu_model.h"

#include "providers/meetings/recent_meetings.h"

using namespace Qt::StringLiterals;

namespace ui {

using data::RecentMeeting;

QList<RecentMeeting> suggestMeetings(const QList<RecentMeeting>& recent, const QString& typed) {
  const QString text = typed.trimmed();
  QList<RecentMeeting> found;
  QSet<QString> known;
  for (const auto& meeting : recent) {
    const QString id = meeting.displayId();
    const bool fits =
        text.isEmpty() || id.startsWith(text) || meeting.title.contains(text, Qt::CaseInsensitive);
    if (!fits || known.contains(id)) continue;
    known += id;
    found += meeting;
    if (found.size() == 6) break;
  }
  return found;
}

RecentMeetingsMenuModel::RecentMeetingsMenuModel()
    : meetings_([](const RecentMeeting& meeting) { return QVariant(meeting.displayId()); },
                {{"title", [](const RecentMeeting& m) { return QVariant(m.title.trimmed()); }},
                 {"meetingId", [](const RecentMeeting& m) { return QVariant(m.displayId()); }},
                 {"guestName", [](const RecentMeeting& m) {
                    return QVariant(m.guestDisplayName.value_or(QString()));
                  }}}) {}

void RecentMeetingsMenuModel::setTyped(const QString& text) {
  if (text == typed_) return;
  typed_ = text;
  update();
  Q_EMIT changed();
}

void RecentMeetingsMenuModel::start() {
  follow(providers::recentMeetingsNotifierProvider, [this](const auto& meetings) {
    recent_ = meetings.data().value_or(QList<RecentMeeting>());
    update();
    Q_EMIT changed();
  });
}

}  // namespace ui
