#include "providers/app/link_intake.h"

#include "core/session_flags.h"
#include "core/utils/deep_link_utils.h"
#include "kit/uri.h"
#include "providers/app/app_router.h"

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace providers {
namespace {

constexpr auto memory = 3s;

bool isOwn(const kit::Uri& link) {
  return link.scheme == u"mondara" || link.scheme == u"mondara-dev" || link.scheme == u"mondara-qa";
}
bool isWeb(const kit::Uri& link) { return link.scheme == u"https" || link.scheme == u"http"; }

// Pages that a link from an e-mail or a portal opens with what it carries.
QString accountPageOf(const kit::Uri& link) {
  static const QMap<QString, QString> keys{{u"sso"_s, u"ticket"_s},
                                           {u"reset-password"_s, u"token"_s},
                                           {u"accept-invite"_s, u"token"_s},
                                           {u"decline-invite"_s, u"token"_s}};
  const QString key = isOwn(link) ? keys.value(link.host) : QString();
  if (key.isEmpty() || !link.pathSegments.join(QString()).isEmpty()) return {};
  const QString value = link.queryValue(key).value_or(QString());
  return u'/' + link.host + u'?' + key + u'=' + kit::encodeSegment(value);
}

// Else the join page of the meeting that a link names: a page behind it could switch the camera on,
// or enter a meeting, without anybody having pressed a button.
QString locationOf(const kit::Uri& link, const QString& text) {
  if (const QString page = accountPageOf(link); !page.isEmpty()) return page;
  if (!isOwn(link) && !(isWeb(link) && link.pathSegments.contains(u"join"_s))) return {};
  const QString id = core::DeepLinkUtils::extractMeetingId(text).value_or(QString());
  if (id.isEmpty()) return {};
  const QString passcode = core::DeepLinkUtils::extractMeetingPassword(text).value_or(QString());
  const QString query =
      passcode.isEmpty() ? QString() : u"?pwd="_s + core::DeepLinkUtils::encodePasscode(passcode);
  return u"/join/"_s + kit::encodeSegment(id) + query;
}

}  // namespace

void LinkIntake::handle(const QString& link) {
  const auto parsed = kit::Uri::parse(link);
  if (!parsed || !ref_.alive() || wasHandledRecently(link)) return;
  const QString location = locationOf(*parsed, link);
  if (location.isEmpty()) return;

  const auto now = ref_.read(kit::clockProvider)->monotonic();
  std::erase_if(handledAt_, [&](const auto& entry) { return now - entry.second > memory; });
  handledAt_[link] = now;
  if (ref_.read(core::sessionRevokedProvider))
    waiting_ = location;
  else
    callAway(ref_, location);
}

void LinkIntake::goOn() {
  if (const auto location = std::exchange(waiting_, std::nullopt)) callAway(ref_, *location);
}

bool LinkIntake::wasHandledRecently(const QString& link) const {
  const auto known = handledAt_.find(link);
  return known != handledAt_.end() &&
         ref_.read(kit::clockProvider)->monotonic() - known->second < memory;
}

std::optional<QString> LinkIntake::launchLink(const QStringList& arguments) {
  for (const auto& argument : arguments) {
    const auto link = kit::Uri::parse(argument);
    if (link && (isOwn(*link) || isWeb(*link))) return argument;
  }
  return std::nullopt;
}

const kit::Provider<std::shared_ptr<LinkIntake>> linkIntakeProvider{
    "linkIntake", [](kit::Ref ref) {
      const auto intake = std::make_shared<LinkIntake>(ref);
      ref.listen(core::sessionRevokedProvider, [links = intake.get()](const bool*, bool revoked) {
        if (!revoked) links->goOn();
      });
      return intake;
    }};

}  // namespace providers
