#include "home_shell_model.h"

#include <algorithm>

#include <QGuiApplication>
#include <QWindow>

#include "core/utils/server_time.h"
#include "kit/state/basics.h"
#include "l10n/localization.h"
#include "providers/account/auth_notifier.h"
#include "providers/app/app_router.h"
#include "providers/meetings/meeting_list.h"
#include "providers/meetings/meeting_order.h"
#include "providers/realtime/websocket_provider.h"

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace ui {

namespace {

using Texts = l10n::AppLocalizations;

struct Place {
  int branch;
  QLatin1StringView icon;
  QLatin1StringView iconHere;
  QString (Texts::*text)() const;
  bool forAdmins = false;
};

// The plan's page is not open in the desktop program.
const Place rail[] = {
    {0, "nav/home"_L1, "nav/home_selected"_L1, &Texts::navHome},
    {1, "nav/meetings"_L1, "nav/meetings_selected"_L1, &Texts::dash_meetings},
    {2, "nav/reports"_L1, "nav/reports_selected"_L1, &Texts::nav_reports},
    {6, "nav/host"_L1, "nav/host_selected"_L1, &Texts::hosts_title, true},
    {4, "nav/settings"_L1, "nav/settings_selected"_L1, &Texts::settingsTitle},
};
const Place bar[] = {
    {0, "nav/home_light"_L1, "nav/home_bold"_L1, &Texts::navHome},
    {1, "nav_meetings"_L1, "nav/meetings_bold"_L1, &Texts::dash_meetings},
    {5, "nav/settings_light"_L1, "nav/settings_bold"_L1, &Texts::settingsTitle},
};

template <typename Places>
QList<ShellPlace> shown(const Places& places, bool isAdmin) {
  const auto texts = l10n::texts();
  QList<ShellPlace> result;
  for (const auto& place : places)
    if (isAdmin || !place.forAdmins)
      result += {place.branch, place.icon, place.iconHere, (texts.*place.text)()};
  return result;
}

bool listsMeetings(int branch) { return branch == 0 || branch == 1; }

bool isAnyWindowSeen() {
  return std::ranges::any_of(QGuiApplication::topLevelWindows(), &QWindow::isExposed);
}

// One of them was to begin or to end meanwhile: it may have, or was put off.
bool haveTimesPassed(const QList<data::MeetingModel>& meetings, kit::Instant since,
                     kit::Instant now) {
  const auto passed = [&](const std::optional<kit::Instant>& time) {
    return time && time->isAfter(since) && !time->isAfter(now);
  };
  return std::ranges::any_of(meetings, [&](const auto& meeting) {
    return passed(providers::effectiveStart(meeting)) || passed(meeting.effectiveEnd());
  });
}

}  // namespace

QList<ShellPlace> HomeShellModel::railPlaces() const {
  return shown(rail, user() && user()->isAdmin());
}

QList<ShellPlace> HomeShellModel::barPlaces() const { return shown(bar, false); }

int HomeShellModel::barBranch(int branch) const {
  const bool hasPlace = std::any_of(std::begin(bar), std::end(bar),
                                    [&](const Place& place) { return place.branch == branch; });
  return hasPlace ? branch : bar[0].branch;
}

void HomeShellModel::start() {
  ProfileModel::start();
  keepMeetingsFresh();
}

void HomeShellModel::keepMeetingsFresh() {
  // The pages that show them come and go.
  keep(container().keep(providers::meetingListNotifierProvider));
  const auto sync = [this] {
    kit::spawn(container().holder(providers::meetingListNotifierProvider)->sync(),
               u"[meetings] refreshing the list"_s);
  };
  connect(qGuiApp, &QGuiApplication::applicationStateChanged, this, [sync](auto state) {
    if (state == Qt::ApplicationActive) sync();
  });

  auto* const router = container().read(providers::appRouterProvider).get();
  const auto branch = [router] {
    return router->pages().isEmpty() ? -1 : router->pages().back().match.route->branch;
  };
  connect(router, &router::Router::changed, this, [sync, branch, last = branch()]() mutable {
    const int now = branch();
    if (std::exchange(last, now) != now && listsMeetings(now)) sync();
  });
  const auto clock = container().read(kit::clockProvider);
  minutes_ = clock->every(1min, [=, this, before = core::serverNow(*clock), minutes = 0]() mutable {
    const bool isOnline = container().read(providers::webSocketNotifierProvider).isConnected();
    if (!listsMeetings(branch()) || !isOnline || !isAnyWindowSeen()) return;
    const auto since = std::exchange(before, core::serverNow(*clock));
    const auto meetings = container().read(providers::meetingListNotifierProvider).data();
    if (++minutes % 5 == 0 || (meetings && haveTimesPassed(*meetings, since, before))) sync();
  });
}

}  // namespace ui
