#include "providers/app/sign_out.h"

#include "core/utils/deep_link_utils.h"
#include "kit/uri.h"
#include "providers/account/auth_notifier.h"
#include "providers/app/app_router.h"

using namespace Qt::StringLiterals;

namespace providers {

kit::Task<> signOut(const kit::state::Reader& values, const std::optional<PendingJoin>& next) {
  auto leaving = values.holder(authNotifierProvider)->logout();
  values.set(pendingJoinProvider, next);
  values.read(appRouterProvider)->go(u"/login"_s);
  return leaving;
}

std::optional<PendingJoin> presentMeeting(const kit::state::Reader& values) {
  const auto pages = values.read(appRouterProvider)->pages();
  // Above a meeting's page others may lie.
  for (auto page = pages.crbegin(); page != pages.crend(); ++page) {
    const auto place = kit::Uri::parse(page->location);
    const QString area = place ? place->pathSegments.value(0) : QString();
    const QString meetingId = place ? place->pathSegments.value(1) : QString();
    if ((area != u"room" && area != u"join") || meetingId.isEmpty()) continue;
    const auto entered = values.read(joinValuesProvider(meetingId)).passcode;
    const QString linked = place->queryValue(u"pwd").value_or(QString());
    return PendingJoin{
        meetingId,
        entered.value_or(core::DeepLinkUtils::decodePasscode(linked).value_or(QString())),
        values.read(accountIdProvider)};
  }
  return std::nullopt;
}

}  // namespace providers
