#include "providers/shared_media/shared_media_session.h"

#include <cmath>

#include <QRegularExpression>

#include "config/video_site.h"
#include "data/record.h"
#include "kit/uri.h"

using namespace Qt::StringLiterals;

namespace providers {
namespace {

using data::field;
using Session = SharedMediaSession;

constexpr data::Field<Session> sessionFields[] = {
    field<&Session::provider>,
    field<&Session::sourceId>,
    field<&Session::title>,
    field<&Session::state>,
    field<&Session::positionMs>,
    field<&Session::rate>,
    field<&Session::controllerChatId>,
    field<&Session::anchorTsMs>,
};

constexpr qsizetype longestText = 1024;
constexpr double longestVideoMs = 1e12;

bool isVideoId(const QString& text) {
  static const QRegularExpression pattern(u"\\A[A-Za-z0-9_-]{11}\\z"_s);
  return pattern.match(text).hasMatch();
}

std::optional<QString> ifVideoId(const QString& text) {
  return isVideoId(text) ? std::optional(text) : std::nullopt;
}

}  // namespace

bool SharedMediaSession::isActive() const {
  return provider != u"none" && state != u"stopped" && !sourceId.isEmpty();
}

std::int64_t SharedMediaSession::expectedPositionMs(std::int64_t nowMs) const {
  if (!isPlaying()) return positionMs;
  const double elapsed =
      std::round((static_cast<double>(nowMs) - static_cast<double>(anchorTsMs)) * rate);
  const double position = static_cast<double>(positionMs) + elapsed;
  return static_cast<std::int64_t>(std::clamp(position, 0.0, longestVideoMs));
}

std::optional<QString> SharedMediaSession::parseYoutubeId(const QString& text) {
  const QString pasted = text.trimmed();
  if (isVideoId(pasted)) return pasted;
  const auto link = kit::Uri::parse(pasted.contains(u"://"_s) ? pasted : u"https://"_s + pasted);
  if (!link) return std::nullopt;

  const config::VideoSite site;
  const auto& path = link->pathSegments;
  if (link->host.contains(site.shortHost)) return ifVideoId(path.value(0));
  if (!link->host.contains(site.mainHost) && !link->host.contains(site.privateHost))
    return std::nullopt;
  if (const auto watched = ifVideoId(link->queryValue(u"v").value_or(QString()))) return watched;
  for (qsizetype i = 0; i + 1 < path.size(); ++i)
    if ((path[i] == u"embed" || path[i] == u"shorts" || path[i] == u"v") && isVideoId(path[i + 1]))
      return path[i + 1];
  return std::nullopt;
}

SharedMediaSession SharedMediaSession::fromJson(const kit::Json& json) {
  auto session = data::readRecord(json, sessionFields);
  if (session.isActive() && session.provider == u"youtube" && !isVideoId(session.sourceId))
    throw std::runtime_error("no id of a video");
  if (session.sourceId.size() > longestText) throw std::runtime_error("the file's key is too long");
  if (!(std::abs(session.rate) <= 16)) throw std::runtime_error("an impossible rate");
  if (session.title) session.title->truncate(longestText);
  return session;
}

kit::Json SharedMediaSession::toJson() const { return data::writeRecord(*this, sessionFields); }

}  // namespace providers
