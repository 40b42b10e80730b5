#include "router/redirect.h"

#include <algorithm>
#include <vector>

using namespace Qt::StringLiterals;

namespace router {
namespace {

using Target = std::optional<QString>;

struct Case {
  const QString& location;
  const RedirectInput& in;
  bool at(std::initializer_list<const char16_t*> places) const {
    return std::any_of(places.begin(), places.end(),
                       [&](const auto* place) { return location == QStringView(place); });
  }
  bool below(QStringView prefix) const { return location.startsWith(prefix); }
  bool atEntry() const { return at({u"/", u"/landing"}); }
  bool isPublic() const {
    return at({u"/", u"/landing", u"/login", u"/register", u"/forgot-password", u"/reset-password",
               u"/accept-invite", u"/decline-invite", u"/download", u"/sso", u"/guest-join",
               u"/recent-meetings"});
  }
  bool inMeetingFlow() const { return below(u"/join") || below(u"/room/"); }
  bool isAdmin() const { return in.user && in.user->isAdmin; }
  bool baseHas(QStringView key) const {
    return !in.baseAddress.queryValue(key).value_or(QString()).isEmpty();
  }
  QString basePath() const {
    QString path = in.baseAddress.path;
    while (path.endsWith(u'/')) path.chop(1);
    return path;
  }
};

Target linkWithToken(const Case& c) {
  if (!c.atEntry() || !c.baseHas(u"token")) return {};
  for (const auto& page : {u"reset-password"_s, u"accept-invite"_s, u"decline-invite"_s})
    if (c.in.baseAddress.path.contains(page)) return u'/' + page;
  return {};
}

Target paymentReturn(const Case& c) {
  const bool returns = !c.in.paymentReturnHandled && c.in.isAuthenticated && c.baseHas(u"order") &&
                       c.basePath().endsWith(u"/plan-subscription") &&
                       c.at({u"/", u"/landing", u"/login", u"/home"});
  if (!returns) return {};
  return u"/plan-subscription/result?order="_s +
         kit::encodeSegment(*c.in.baseAddress.queryValue(u"order"));
}

Target signedIn(const Case& c) {
  const bool asks = c.at({u"/landing", u"/login", u"/register"});
  return c.in.isAuthenticated && asks ? Target(c.in.afterSignIn) : Target();
}

Target mustSetPassword(const Case& c) {
  const bool must = c.in.isAuthenticated && c.in.user && c.in.user->passwordLoginEnabled == false &&
                    c.in.user->provisionedVia.value_or(u"DIRECT"_s) == u"PORTAL_SSO";
  const bool free = c.at({u"/profile/change-password"}) || c.isPublic() || c.inMeetingFlow();
  return must && !free ? Target(u"/profile/change-password"_s) : Target();
}

Target leftMeeting(const Case& c) {
  const auto segments = c.location.split(u'/', Qt::SkipEmptyParts);
  if (segments.size() < 2 || segments[0] != u"room") return {};
  const auto id = kit::Uri::parse(c.location)->pathSegments.value(1);
  if (!c.in.hasLeftMeeting || !c.in.hasLeftMeeting(id)) return {};
  return u"/join/"_s + kit::encodeSegment(id) + u"?rejoin=1"_s;
}

template <typename Condition>
auto when(Condition condition, QString target) {
  return [condition, target](const Case& c) { return condition(c) ? Target(target) : Target(); };
}

// In this order; the first that has an answer decides.
const std::vector<std::function<Target(const Case&)>> rules{
    when([](const Case& c) { return c.atEntry() && !c.in.isAuthenticated && c.baseHas(u"ticket"); },
         u"/sso"_s),
    when([](const Case& c) { return c.atEntry() && c.basePath().endsWith(u"/download"); },
         u"/download"_s),
    linkWithToken,
    paymentReturn,
    when(
        [](const Case& c) {
          return c.in.isAuthenticated && !c.isAdmin() && c.below(u"/plan-subscription");
        },
        u"/home"_s),
    when(
        [](const Case& c) {
          return c.in.isAuthenticated && !c.isAdmin() && c.at({u"/host-management"});
        },
        u"/home"_s),
    // Plans and administration are not open in the desktop program.
    when([](const Case& c) { return c.below(u"/plan-subscription"); }, u"/home"_s),
    when([](const Case& c) { return c.below(u"/admin"); }, u"/home"_s),
    when([](const Case& c) { return c.in.isLoading && !c.isPublic() && !c.inMeetingFlow(); },
         u"/"_s),
    when(
        [](const Case& c) {
          return c.at({u"/landing"}) && c.in.windowWidth && *c.in.windowWidth < 900;
        },
        u"/login"_s),
    when([](const Case& c) { return !c.in.isAuthenticated && !c.isPublic() && !c.inMeetingFlow(); },
         u"/login"_s),
    signedIn,
    mustSetPassword,
    leftMeeting,
};

}  // namespace

std::optional<QString> redirect(const QString& location, const RedirectInput& input) {
  const Case c{location, input};
  for (const auto& rule : rules)
    if (auto target = rule(c)) return target;
  return std::nullopt;
}

bool isMeetingFlowLocation(const QString& location) {
  return location.startsWith(u"/room/") || location.startsWith(u"/join") ||
         location.startsWith(u"/guest-join");
}

}  // namespace router
