#include "providers/devices/sender_stats_log.h"

#include <algorithm>
#include <cmath>

#include "kit/state/basics.h"

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace providers {

SenderStatsLog::SenderStatsLog(kit::Ref ref)
    : clock_(ref.read(kit::clockProvider)), tracks_(ref.read(services::localTracksProvider)) {}

kit::Task<> SenderStatsLog::connected(std::shared_ptr<media::MediaRoom>) {
  timer_ = clock_->every(10s, [this] { kit::spawn(look(), u"[devices] camera statistics"_s); });
  co_return;
}

void SenderStatsLog::ended() {
  timer_.cancel();
  last_.clear();
}

kit::Task<> SenderStatsLog::look() {
  const auto kept = shared_from_this();
  const auto camera = tracks_->track(media::TrackSource::camera);
  if (!camera) co_return;
  try {
    const QString summary = describeVideoSend(co_await camera->statistics());
    if (summary != std::exchange(last_, summary)) kit::logInfo(u"Camera send: "_s + summary);
  } catch (const std::exception&) {
    kit::logDebug(u"Camera send stats unavailable: "_s + kit::currentErrorText());
  }
}

QString describeVideoSend(std::vector<media::SentStream> layers) {
  if (layers.empty()) return u"no layers"_s;
  std::ranges::stable_sort(layers, std::greater(),
                           [](const media::SentStream& layer) { return layer.size.width(); });
  QStringList parts, limits;
  for (const auto& layer : layers) {
    QString part = layer.layer.isEmpty() ? u"f"_s : layer.layer;
    part += layer.size.isEmpty() ? u" off"_s
                                 : u" %1x%2"_s.arg(layer.size.width()).arg(layer.size.height());
    if (layer.frameRate) part += u"@%1"_s.arg(std::lround(*layer.frameRate));
    parts += part;
    const QString& limit = layer.limitation;
    if (!limit.isEmpty() && limit != u"none" && !limits.contains(limit)) limits += limit;
  }
  parts += u"limited="_s + (limits.isEmpty() ? u"none"_s : limits.join(u','));
  return parts.join(u" | ");
}

const kit::Provider<std::shared_ptr<SenderStatsLog>> senderStatsLogProvider{
    "senderStatsLog",
    [](kit::Ref ref) { return std::make_shared<SenderStatsLog>(std::move(ref)); }};

}  // namespace providers
