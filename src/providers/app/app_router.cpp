#include "providers/app/app_router.h"

#include "core/utils/deep_link_utils.h"
#include "providers/account/auth_notifier.h"
#include "providers/account/auth_state_notifier.h"
#include "providers/joining/join_values.h"
#include "providers/joining/room_guards.h"
#include "router/redirect.h"

using namespace Qt::StringLiterals;

namespace providers {
namespace {

router::RedirectInput redirectInput(const kit::Ref& ref) {
  router::RedirectInput input;
  const auto account = ref.read(authStateProvider);
  input.isAuthenticated = account->isAuthenticated();
  input.isLoading = account->isLoading();
  if (const auto& user = account->state().user())
    input.user = {user->isAdmin(), user->passwordLoginEnabled, user->provisionedVia};
  input.afterSignIn = placeAfterSignIn(ref);
  input.windowWidth = ref.read(windowWidthProvider);
  input.hasLeftMeeting = [ref](const QString& meetingId) {
    return ref.holder(roomReentryGuardProvider)->isLeft(meetingId);
  };
  return input;
}

// The last place outside of signing in and meetings.
void rememberOrigin(const kit::Ref& ref, const QString& location) {
  static const QStringList entries{u""_s, u"/"_s, u"/login"_s, u"/register"_s, u"/landing"_s};
  if (!entries.contains(location) && !router::isMeetingFlowLocation(location))
    ref.set(meetingOriginProvider, location);
}

// It waits for the next sign-in only: whoever is signed in has got there or elsewhere.
void forgetPendingJoin(const kit::Ref& ref, const QString& location) {
  static const QStringList signingIn{u"/login"_s, u"/register"_s, u"/forgot-password"_s,
                                     u"/reset-password"_s, u"/sso"_s};
  if (ref.read(authStateProvider)->isAuthenticated() ||
      !signingIn.contains(location.section(u'?', 0, 0)))
    ref.set(pendingJoinProvider, std::nullopt);
}

}  // namespace

const kit::Provider<std::shared_ptr<router::Router>> appRouterProvider{
    "appRouter", [](kit::Ref ref) {
      const auto router = std::make_shared<router::Router>(
          router::Router::Rules{.redirect = [ref](const QString& path) -> std::optional<QString> {
                                  if (!ref.alive()) return std::nullopt;
                                  return router::redirect(path, redirectInput(ref));
                                },
                                .mayLeave =
                                    [ref](const router::Page&) {
                                      return ref.read(roomExitCoordinatorProvider)->mayLeave();
                                    }});
      auto* const itself = router.get();
      QObject::connect(ref.read(authStateProvider).get(), &AuthStateNotifier::changed, itself,
                       &router::Router::refresh);
      QObject::connect(itself, &router::Router::changed, itself, [ref, itself] {
        if (!ref.alive()) return;
        rememberOrigin(ref, itself->location());
        forgetPendingJoin(ref, itself->location());
      });
      router->go(u"/"_s);
      return router;
    }};

QString placeAfterSignIn(const kit::state::Reader& values) {
  const auto meeting = values.read(pendingJoinProvider);
  const bool isOthers = meeting && !meeting->accountId.isEmpty() &&
                        meeting->accountId != values.read(accountIdProvider);
  if (!meeting || isOthers) return u"/home"_s;
  const QString query = meeting->passcode.isEmpty()
                            ? QString()
                            : u"?pwd="_s + core::DeepLinkUtils::encodePasscode(meeting->passcode);
  return u"/join/"_s + kit::encodeSegment(meeting->meetingId) + query;
}

kit::Task<bool> mayLeadAway(const kit::state::Reader& values) {
  const auto ask = values.read(lossQuestionProvider);
  if (ask) co_return co_await (*ask)();
  co_return true;
}

void leadAway(const kit::state::Reader& values, const QString& location) {
  values.set(wantedElsewhereProvider, std::optional(location));
  values.read(appRouterProvider)->go(location);
  values.set(wantedElsewhereProvider, std::optional<QString>());
}

void callAway(const kit::Ref& ref, const QString& location) {
  static constexpr auto lead = [](kit::Ref ref, QString location) -> kit::Task<> {
    const bool goes = co_await mayLeadAway(ref);
    if (goes && ref.alive()) leadAway(ref, location);
  };
  kit::spawn(lead(ref, location), u"[router] leading away"_s);
}

const kit::Cell<LossQuestion> lossQuestionProvider{"lossQuestion", nullptr, kit::Keep::always};

const kit::Cell<std::optional<double>> windowWidthProvider{"windowWidth", std::nullopt,
                                                           kit::Keep::always};

}  // namespace providers
