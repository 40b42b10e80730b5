/*
 * Turns the recent meetings into rows for QML, keyed by meetingUuid, and carries out what a person
 * asks of a row. start() ties the rows to the provider; clearing goes to the notifier of that same
 * provider and not to the rows. Opening takes one of two ways, depending on whether a user is
 * signed in.
 */
#include "recent_meetings_model.h"

#include "l10n/dates.h"
#include "l10n/localization.h"
#include "providers/account/auth_notifier.h"
#include "providers/app/app_router.h"
#include "providers/meetings/recent_meetings.h"
#include "ui/widgets/modals.h"

using namespace Qt::StringLiterals;

namespace ui {

using data::RecentMeeting;

RecentMeetingsModel::RecentMeetingsModel()
    : meetings_(&RecentMeeting::meetingUuid,
                {{"meetingUuid", &RecentMeeting::meetingUuid},
                 {"title", &RecentMeeting::title},
                 {"displayId", &RecentMeeting::displayId},
                 {"joined",
                  [](const auto& meeting) {
                    return l10n::dateText(meeting.joinedAt, u"MMM d, y • h:mm a"_s);
                  }},
                 {"guest", [](const auto& meeting) {
                    return meeting.wasGuest && meeting.guestDisplayName
                               ? l10n::texts().recent_asGuest(*meeting.guestDisplayName)
                               : QString();
                  }}}) {}

void RecentMeetingsModel::start() {
  actions_.startWith(container());
  showList(providers::recentMeetingsNotifierProvider, meetings_);
}

void RecentMeetingsModel::open(const QString& meetingUuid) {
  if (container().read(providers::authNotifierProvider).user())
    return actions_.openMeeting(meetingUuid);
  // The guest page is prefilled with the display ID, but the caller hands over only the uuid, so
  // the row is looked up again. A uuid that is in no row opens nothing.
  for (const auto& meeting : meetings_.rows())
    if (meeting.meetingUuid == meetingUuid)
      container()
          .read(providers::appRouterProvider)
          ->push(u"/guest-join"_s, QVariantMap{{u"prefillId"_s, meeting.displayId()}})
          .detach();
}

void RecentMeetingsModel::join() { actions_.openJoin(); }

void RecentMeetingsModel::copyId(const QString& displayId) {
  actions_.copyText(displayId, l10n::texts().meeting_meetingIdCopied());
}

void RecentMeetingsModel::clear() {
  kit::spawn(askAndClear(), u"[meetings] clearing the recent ones"_s);
}

kit::Task<> RecentMeetingsModel::askAndClear() {
  const auto open = life();
  const auto texts = l10n::texts();
  const auto answer =
      co_await kit::arrival(showAppConfirm(texts.recent_clearHistory(), texts.recent_clearConfirm(),
                                           texts.recent_clear(), AppModalKind::Destructive));
  // The question can outlast the page, so open is taken before the wait and tested first after it.
  // Only an explicit yes clears; a dialog that ends without a value counts as no.
  if (open && answer && answer->value_or(false))
    container().holder(providers::recentMeetingsNotifierProvider)->clear();
}

}  // namespace ui
