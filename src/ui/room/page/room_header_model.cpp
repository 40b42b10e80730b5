#include "room_header_model.h"
#include "providers/rights/person_facts.h"

#include "l10n/localization.h"
#include "media/video_item/picture_pace.h"
#include "providers/devices/device_providers.h"
#include "providers/recording/local_recording_controller.h"
#include "providers/recording/recorders.h"
#include "providers/room_session/room_notifier.h"
#include "services/realtime/connectivity.h"
#include "ui/room/layout/person.h"

using namespace Qt::StringLiterals;

namespace ui {

using media::PicturePace;

void RoomHeaderModel::start() {
  connect(&PicturePace::instance(), &PicturePace::redraws, this, [this] {
    if (std::exchange(waits_, false)) Q_EMIT changed();
  });
  follow(providers::roomNotifierProvider, [this](const providers::RoomState& room) {
    const auto& people = room.participants();
    const auto speaker = std::ranges::find_if(people, providers::showAsSpeaking);
    show(&RoomHeaderModel::speaker_,
         speaker == people.end() ? QString() : room_layout::displayNameOf(*speaker));

    using enum media::ConnectionQuality;
    const auto* const self = room.localParticipant();
    const auto network = room.isReconnecting()        ? Network::reconnecting
                         : !self                      ? Network::unknown
                         : self->quality == lost      ? Network::lost
                         : self->quality == poor      ? Network::poor
                         : self->quality == good      ? Network::good
                         : self->quality == excellent ? Network::excellent
                                                      : Network::unknown;
    show(&RoomHeaderModel::network_, network);
  });
  follow(providers::speakerMutedProvider,
         [this](bool muted) { show(&RoomHeaderModel::speakerMuted_, muted); });
  const auto recording = [this](const auto&) {
    const auto recorder = container().holder(providers::localRecordingControllerProvider);
    show(&RoomHeaderModel::recording_,
         container().read(providers::anyRecordingActiveProvider) || recorder->isActive());
  };
  follow(providers::anyRecordingActiveProvider, recording);
  follow(providers::localRecordingControllerProvider, recording);
  follow(providers::recordingPausedProvider,
         [this](bool paused) { show(&RoomHeaderModel::recordingPaused_, paused); });
  // Some desktops know nothing of the way that the program has: what it reaches counts more.
  const auto offline = [this](const auto&) {
    show(&RoomHeaderModel::offline_,
         services::isOffline(container().read(services::connectivityProvider)) &&
             !container().read(providers::roomNotifierProvider).isConnected());
  };
  follow(services::connectivityProvider, offline);
  follow(providers::roomNotifierProvider, offline);
}

// A redraw of its own would cost as much as one of all cameras.
void RoomHeaderModel::changeWithPictures() {
  waits_ = true;
  PicturePace::instance().askForChange();
}

QString RoomHeaderModel::networkIcon() const {
  const QString signs[] = {u"unknown"_s, u"bad"_s, u"bad"_s, u"moderate"_s, u"good"_s, u"bad"_s};
  return u"assets/icons/room/network_%1.svg"_s.arg(signs[static_cast<int>(network_)]);
}

QString RoomHeaderModel::networkText() const {
  const auto texts = l10n::texts();
  switch (network_) {
    case Network::lost:
      return texts.room_networkLost();
    case Network::poor:
      return texts.room_networkPoor();
    case Network::good:
      return texts.room_networkGood();
    case Network::excellent:
      return texts.room_networkExcellent();
    case Network::reconnecting:
      return texts.room_reconnectingEllipsis();
    case Network::unknown:
      break;
  }
  return texts.room_networkUnknown();
}

QString RoomHeaderModel::networkNews() const {
  const bool isLost = network_ == Network::lost || network_ == Network::reconnecting;
  return isLost ? networkText() : QString();
}

QString RoomHeaderModel::recordingIcon() const {
  return recordingPaused_ ? u"pause-fill"_s : u"assets/icons/room/recording_indicator.svg"_s;
}

QString RoomHeaderModel::recordingText() const {
  const auto texts = l10n::texts();
  return recordingPaused_ ? texts.room_localRecordingPaused() : texts.room_recordingIndicator();
}

}  // namespace ui
