#include "router/route_table.h"

#include <array>

using namespace Qt::StringLiterals;

namespace router {
namespace {

using kit::Uri;

// A page cannot have an input that is called "id".
QVariantMap meeting(const Uri&, const QVariantMap& params, const QVariant&) {
  return {{u"meetingId"_s, params[u"id"_s]}};
}

QVariantMap token(const Uri& at, const QVariantMap&, const QVariant&) {
  return {{u"token"_s, at.queryValue(u"token").value_or(QString())}};
}

QVariantMap ticket(const Uri& at, const QVariantMap&, const QVariant&) {
  return {{u"ticket"_s, at.queryValue(u"ticket").value_or(QString())}};
}

QVariantMap settingsTab(const Uri& at, const QVariantMap&, const QVariant&) {
  return {{u"tab"_s, at.queryValue(u"tab").value_or(QString())}};
}

QVariantMap purchase(const Uri& at, const QVariantMap&, const QVariant&) {
  bool isNumber = false;
  const int seats = at.queryValue(u"seats").value_or(QString()).toInt(&isNumber);
  return {{u"plan"_s, at.queryValue(u"plan").value_or(QString())},
          {u"cycle"_s, at.queryValue(u"cycle").value_or(QString())},
          {u"seats"_s, isNumber ? QVariant(seats) : QVariant()},
          {u"replaces"_s, at.queryValue(u"replaces").value_or(QString())}};
}

QVariantMap order(const Uri& at, const QVariantMap&, const QVariant&) {
  return {{u"order"_s, at.queryValue(u"order").value_or(QString())}};
}

// Which meeting to change; a new one without it.
QVariantMap plannedMeeting(const Uri&, const QVariantMap&, const QVariant& extra) {
  return {{u"meetingId"_s, extra.toString()}};
}

QVariantMap chatHistory(const Uri& at, const QVariantMap& params, const QVariant& extra) {
  QVariantMap inputs = meeting(at, params, extra);
  const auto given = extra.toMap();
  inputs[u"heading"_s] =
      extra.typeId() == QMetaType::QString ? extra.toString() : given.value(u"title"_s).toString();
  for (const auto& key : {u"sessionId"_s, u"breakoutRoomId"_s})
    if (given.contains(key)) inputs[key] = given[key];
  return inputs;
}

QVariantMap guestJoin(const Uri&, const QVariantMap&, const QVariant& extra) {
  const auto given = extra.toMap();
  return {{u"prefillId"_s, given.value(u"prefillId"_s).toString()},
          {u"prefillPassword"_s, given.value(u"prefillPassword"_s).toString()}};
}

QVariantMap join(const Uri& at, const QVariantMap& params, const QVariant&) {
  QVariantMap inputs = params;
  inputs[u"pwd"_s] = at.queryValue(u"pwd").value_or(QString());
  inputs[u"rejoin"_s] = at.queryValue(u"rejoin") == u"1"_s;
  return inputs;
}

QVariantMap preview(const Uri& at, const QVariantMap& params, const QVariant&) {
  QVariantMap inputs{{u"meetingId"_s, params[u"id"_s]}};
  inputs[u"starting"_s] = at.queryValue(u"starting") == u"1"_s;
  return inputs;
}

// The first route that fits wins.
const std::array table{
    Route{u"/"_s, u"splash"_s, u"Shell"_s, u"SplashPage"_s},
    Route{u"/landing"_s, u"landing"_s, u"Auth"_s, u"LandingPage"_s},
    Route{u"/download"_s, u"download"_s, u"Shell"_s, u"DownloadPage"_s},
    Route{u"/login"_s, u"login"_s, u"Auth"_s, u"LoginPage"_s},
    Route{u"/register"_s, u"register"_s, u"Auth"_s, u"RegisterPage"_s},
    Route{u"/forgot-password"_s, u"forgotPassword"_s, u"Auth"_s, u"ForgotPasswordPage"_s},
    Route{u"/reset-password"_s, u"resetPassword"_s, u"Auth"_s, u"ResetPasswordPage"_s, token},
    Route{u"/accept-invite"_s, u"acceptInvite"_s, u"Auth"_s, u"AcceptInvitePage"_s, token},
    Route{u"/decline-invite"_s, u"declineInvite"_s, u"Auth"_s, u"DeclineInvitePage"_s, token},
    Route{u"/sso"_s, u"sso"_s, u"Auth"_s, u"SsoLandingPage"_s, ticket},

    Route{u"/home"_s, u"home"_s, u"Home"_s, u"HomePage"_s, nullptr, 0},
    Route{u"/meetings"_s, u"dashboard"_s, u"Meetings"_s, u"DashboardPage"_s, nullptr, 1},
    Route{u"/reports"_s, u"reports"_s, u"Reports"_s, u"ReportsPage"_s, nullptr, 2},
    Route{u"/plan-subscription"_s, u"planSubscription"_s, u"Plan"_s, u"PlanSubscriptionPage"_s,
          nullptr, 3},
    Route{u"/plan-subscription/purchase"_s, u"planPurchase"_s, u"Plan"_s, u"PurchasePage"_s,
          purchase, 3},
    Route{u"/plan-subscription/manage"_s, u"planManage"_s, u"Plan"_s, u"ManageSubscriptionPage"_s,
          nullptr, 3},
    Route{u"/plan-subscription/result"_s, u"paymentResult"_s, u"Plan"_s, u"PaymentResultPage"_s,
          order, 3},
    Route{u"/settings"_s, u"settings"_s, u"Settings"_s, u"SettingsPage"_s, settingsTab, 4},
    Route{u"/profile"_s, u"profile"_s, u"Profile"_s, u"ProfilePage"_s, nullptr, 5},
    Route{u"/host-management"_s, u"hostManagement"_s, u"Hosts"_s, u"HostManagementPage"_s, nullptr,
          6},

    Route{u"/settings/general"_s, u"settingsGeneral"_s, u"Settings"_s, u"SettingsGeneralPage"_s},
    Route{u"/settings/audio-video"_s, u"settingsAudioVideo"_s, u"Settings"_s,
          u"SettingsAudioVideoPage"_s},
    Route{u"/profile/edit"_s, u"editProfile"_s, u"Profile"_s, u"EditProfilePage"_s},
    Route{u"/profile/change-password"_s, u"changePassword"_s, u"Profile"_s,
          u"ChangePasswordPage"_s},
    Route{u"/profile/delete-account"_s, u"deleteAccount"_s, u"Profile"_s, u"DeleteAccountPage"_s},
    Route{u"/profile/notifications"_s, u"notifications"_s, u"Profile"_s,
          u"NotificationSettingsPage"_s},
    Route{u"/profile/appearance"_s, u"appearance"_s, u"Profile"_s, u"AppearancePage"_s},
    Route{u"/profile/contacts"_s, u"contacts"_s, u"Contacts"_s, u"ContactsPage"_s},
    Route{u"/admin"_s, u"adminHome"_s, u"Admin"_s, u"AdminHomePage"_s},
    Route{u"/admin/sso-clients"_s, u"adminSsoClients"_s, u"Admin"_s, u"AdminSsoClientsPage"_s},
    Route{u"/admin/users"_s, u"adminUsers"_s, u"Admin"_s, u"AdminUsersPage"_s},
    Route{u"/admin/audit"_s, u"adminAudit"_s, u"Admin"_s, u"AdminAuditPage"_s},
    Route{u"/admin/settings"_s, u"adminSettings"_s, u"Admin"_s, u"AdminSettingsPage"_s},
    Route{u"/meetings/create"_s, u"createMeeting"_s, u"Schedule"_s, u"CreateMeetingPage"_s,
          plannedMeeting},
    Route{u"/meetings/:id"_s, u"meetingDetails"_s, u"MeetingDetails"_s, u"MeetingDetailsPage"_s,
          meeting},
    Route{u"/meetings/:id/chat"_s, u"meetingChatHistory"_s, u"MeetingHistory"_s,
          u"MeetingChatHistoryPage"_s, chatHistory},
    Route{u"/personal-room"_s, u"personalRoom"_s, u"PersonalRoom"_s, u"PersonalRoomPage"_s},
    Route{u"/personal-room/settings"_s, u"personalRoomSettings"_s, u"PersonalRoom"_s,
          u"PersonalRoomSettingsPage"_s},
    Route{u"/guest-join"_s, u"guestJoin"_s, u"Joining"_s, u"JoinMeetingPage"_s, guestJoin},
    Route{u"/recent-meetings"_s, u"recentMeetings"_s, u"Meetings"_s, u"RecentMeetingsPage"_s},
    Route{u"/join/:token"_s, u"joinMeeting"_s, u"Joining"_s, u"JoinMeetingPage"_s, join, -1, false,
          true},
    Route{u"/join-by-code"_s, u"scanCode"_s, u"Joining"_s, u"QrScannerPage"_s},
    Route{u"/room/:id/preview"_s, u"preMeeting"_s, u"Joining"_s, u"PreMeetingPage"_s, preview},
    Route{u"/room/:id"_s, u"meetingRoom"_s, u"Room"_s, u"MeetingRoomPage"_s, meeting, -1, true},
    Route{u"/room/:id/waiting"_s, u"waitingRoom"_s, u"Joining"_s, u"WaitingRoomPage"_s, meeting},
};

// The parameters of a path that fits the pattern. A missing parameter fits nothing.
std::optional<QVariantMap> paramsOf(const QString& pattern, const QStringList& segments) {
  const auto parts = QStringView(pattern).sliced(1).split(u'/', Qt::SkipEmptyParts);
  if (parts.size() != segments.size()) return std::nullopt;
  QVariantMap params;
  for (qsizetype i = 0; i < parts.size(); ++i) {
    if (parts[i].startsWith(u':')) {
      if (segments[i].isEmpty()) return std::nullopt;
      params[parts[i].sliced(1).toString()] = segments[i];
    } else if (parts[i] != segments[i]) {
      return std::nullopt;
    }
  }
  return params;
}

}  // namespace

std::span<const Route> allRoutes() { return table; }

const Route& branchRoute(int branch) {
  for (const auto& route : table)
    if (route.branch == branch) return route;
  return branchRoute(0);
}

std::optional<Match> match(const QString& location, const QVariant& extra) {
  const auto uri = Uri::parse(location);
  if (!uri || !uri->path.startsWith(u'/')) return std::nullopt;
  QStringList segments = uri->pathSegments;
  if (!segments.isEmpty() && segments.back().isEmpty()) segments.removeLast();
  for (const auto& route : table) {
    const auto params = paramsOf(route.pattern, segments);
    if (!params) continue;
    return Match{&route, uri->path,
                 route.inputs ? route.inputs(*uri, *params, extra) : QVariantMap()};
  }
  return std::nullopt;
}

}  // namespace router
