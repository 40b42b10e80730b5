#include "video_card_model.h"

#include <cmath>

#include "kit/state/basics.h"
#include "kit/text.h"
#include "platform/file_hand_over.h"

using namespace std::chrono_literals;
using namespace Qt::StringLiterals;

namespace ui {
namespace {

// Whoever drives a video says every few seconds where it is. Reckoning on without him would soon be
// beyond its end.
constexpr std::chrono::milliseconds longestSilence = 15s;

}  // namespace

void VideoCardModel::start() {
  site_ = container().read(config::videoSiteProvider);
  clock_ = container().read(kit::clockProvider);
  tick_ = clock_->every(1s, [this] { Q_EMIT changed(); });
  follow(providers::sharedMediaNotifierProvider(meetingId_),
         [this](const providers::SharedMediaState& state) {
           if (state.isActive()) session_ = *state.session;
           isController_ = state.isLocalController();
           Q_EMIT changed();
         });
}

std::int64_t VideoCardModel::seconds() const {
  return std::llround(static_cast<double>(session_.expectedPositionMs(nowMs())) / 1000);
}

QString VideoCardModel::position() const {
  const bool isKnown =
      clock_ && !isController_ &&
      (!session_.isPlaying() || nowMs() - session_.anchorTsMs <= longestSilence.count());
  if (!isKnown) return {};
  return kit::durationText(std::chrono::seconds(seconds()), u"00:00");
}

QString VideoCardModel::picture() const {
  return session_.sourceId.isEmpty()
             ? QString()
             : site_.pictureUrl + u"/vi/"_s + session_.sourceId + u"/hqdefault.jpg"_s;
}

void VideoCardModel::open() {
  const QString address =
      site_.watchUrl + u"?v="_s + session_.sourceId + u"&t="_s + QString::number(seconds()) + u's';
  if (!platform::openWebAddress(address)) return;
  wasOpened_ = true;
  Q_EMIT changed();
}

}  // namespace ui
