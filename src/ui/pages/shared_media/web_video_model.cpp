#include "web_video_model.h"

#include "config/env_config.h"
#include "core/network/origin.h"
#include "kit/log.h"
#include "l10n/localization.h"
#include "platform/desktop/browser_sandbox.h"
#include "platform/file_hand_over.h"

using namespace std::chrono_literals;
using namespace Qt::StringLiterals;

namespace ui {
namespace {

constexpr kit::Duration patience = 20s, loadPause = 2s;

// Scheme, host and port of the web front end.
QString originOf(const QString& webApp) {
  const auto uri = kit::Uri::parse(webApp);
  if (!uri || uri->scheme.isEmpty() || uri->host.isEmpty()) return webApp;
  const QString host = uri->host.contains(u':') ? u'[' + uri->host + u']' : uri->host;
  return uri->scheme + u"://"_s + host +
         (uri->port ? u':' + QString::number(*uri->port) : QString());
}

std::optional<double> numberMember(const kit::Json& json, std::string_view key) {
  const auto* value = kit::member(json, key);
  return value && value->is_number() ? std::optional(value->get<double>()) : std::nullopt;
}

std::optional<int> stateMember(const kit::Json& json, std::string_view key) {
  const auto state = kit::integerMember(json, key);
  return state && std::abs(*state) < 100 ? std::optional(static_cast<int>(*state)) : std::nullopt;
}

}  // namespace

QString ytPlaybackDiagnostic(bool bridgeHeard, int playerState, double seconds) {
  if (!bridgeHeard) return u"no player response"_s;
  return u"state="_s + QString::number(playerState) + u" t="_s + QString::number(seconds, 'f', 1);
}

bool WebVideoModel::canShowPages() { return platform::canEmbedBrowser(); }

// --- The page ---

void WebVideoModel::open() {
  site_ = container().read(config::videoSiteProvider);
  bridgeHeard_ = hadSecondChance_ = false;
  errorCode_.reset();
  loadedMuted_ = muted();
  watchdog_.cancel();
  loading_.cancel();
  isWatched_ = false;
  const kit::QueryItems query{{u"v"_s, session().sourceId},
                              {u"start"_s, QString::number(expectedMs() / 1000)},
                              {u"controls"_s, isController() ? u"1"_s : u"0"_s},
                              {u"mute"_s, loadedMuted_ ? u"1"_s : u"0"_s}};
  const QString address = originOf(config::EnvConfig::current().webAppBaseUrl) +
                          u"/yt_player.html?"_s + kit::encodeQuery(query);
  page_ = QUrl::fromEncoded(address.toUtf8());
  Q_EMIT pageChanged();
  Q_EMIT heardChanged();
}

void WebVideoModel::command(QStringView name, const kit::Json& arguments) {
  // A page that is still loading knows no commands; the next step brings it where it should be.
  if (!bridgeHeard_ && name != u"listening") return;
  Q_EMIT scriptWanted(u"ytCommand("_s + kit::toJsonText(name.toString()) + u", "_s +
                      kit::toJsonText(arguments) + u')');
}

void WebVideoModel::seek(std::int64_t positionMs) {
  command(u"seekTo", {static_cast<double>(positionMs) / 1000, true});
}

void WebVideoModel::receive(const QString& event) {
  const auto json = kit::parseJson(event);
  if (!json || !json->is_object()) return;
  if (!std::exchange(bridgeHeard_, true)) {
    // What was changed while the page could not hear it yet.
    if (muted() != loadedMuted_) applyMuted();
    Q_EMIT heardChanged();
  }
  const auto kind = kit::textMember(*json, "event").value_or(QString());
  const auto* info = kit::member(*json, "info");
  if (kind == u"onStateChange") {
    heard(stateMember(*json, "info"), std::nullopt);
  } else if (kind == u"infoDelivery" && info) {
    auto position = numberMember(*info, "currentTime");
    if (position) *position *= 1000;
    heard(stateMember(*info, "playerState"), position);
  } else if (kind == u"onError" && !failed()) {
    errorCode_ = kit::integerMember(*json, "info");
    kit::logWarning(u"Shared media: YouTube refused the embed ("_s +
                    (errorCode_ ? QString::number(*errorCode_) : u"?"_s) + u')');
    giveUp();
  }
}

void WebVideoModel::loadAgain() {
  loading_ = clock().after(loadPause, [this] {
    if (!failed() && !bridgeHeard_) Q_EMIT pageChanged();
  });
}

void WebVideoModel::giveUp() {
  watchdog_.cancel();
  if (!failed()) fail();
}

bool WebVideoModel::isOfVideoSite(const QUrl& address) const {
  const QString host = address.host();
  return address.scheme() == u"https" &&
         std::ranges::any_of(
             QStringList{site_.mainHost, site_.privateHost, site_.shortHost},
             [&](const QString& known) { return host == known || host.endsWith(u'.' + known); });
}

bool WebVideoModel::mayLoad(const QUrl& address, bool isWholePage) const {
  if (core::sameOrigin(address, page_)) return !isWholePage || address.path() == page_.path();
  return !isWholePage && (isOfVideoSite(address) || address == QUrl(u"about:blank"_s));
}

void WebVideoModel::openOutside(const QUrl& address) const {
  if (isOfVideoSite(address)) platform::openWebAddress(address.toString(QUrl::FullyEncoded));
}

// --- Whether it plays at all ---

// A player that rests with the meeting is none that fails.
void WebVideoModel::sessionChanged() {
  const bool shouldPlay = session().isPlaying() && !failed() && !hasPlayed();
  if (shouldPlay == isWatched_) return;
  isWatched_ = shouldPlay;
  if (shouldPlay)
    armWatchdog();
  else
    watchdog_.cancel();
}

void WebVideoModel::armWatchdog() {
  watchdog_ = clock().after(patience, [this] { judge(); });
}

void WebVideoModel::judge() {
  if (failed() || hasPlayed()) return;
  if (!bridgeHeard_ && !std::exchange(hadSecondChance_, true)) {
    kit::logWarning(
        u"Shared media: bridge silent after 20s — re-arming the handshake for one more round"_s);
    command(u"listening");
    return armWatchdog();
  }
  kit::logWarning(u"Shared media: the player plays nothing after 20s ("_s +
                  ytPlaybackDiagnostic(bridgeHeard_, playerState(), positionMs() / 1000) +
                  u") — using the card"_s);
  giveUp();
}

// --- Why it does not ---

QString WebVideoModel::reason() const {
  const auto texts = l10n::texts();
  if (!errorCode_) return texts.room_sharedMediaDidNotStart();
  if (isGone()) return texts.room_sharedMediaVideoUnavailable();
  if (errorCode_ == 101 || errorCode_ == 150) return texts.room_sharedMediaEmbedBlocked();
  return {};
}

QString WebVideoModel::diagnostic() const {
  if (errorCode_) return {};
  return ytPlaybackDiagnostic(bridgeHeard_, playerState(), positionMs() / 1000);
}

}  // namespace ui
