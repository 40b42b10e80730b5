#include "mini_model.h"

#include "config/brand_config.h"
#include "kit/tasks.h"
#include "l10n/localization.h"
#include "providers/account/auth_notifier.h"
#include "providers/choices/switches.h"
#include "providers/devices/device_button.h"
#include "providers/devices/device_providers.h"
#include "providers/devices/remote_subscriptions.h"
#include "providers/devices/room_media_values.h"
#include "providers/devices/screen_sharing.h"
#include "providers/room_session/hand_raise.h"
#include "providers/room_session/room_notifier.h"

using namespace Qt::StringLiterals;

namespace ui {

MiniModel::MiniModel()
    : tiles_([](const StageTile& tile) { return QVariant(tile.sid); }, stageTileColumns()) {}

void MiniModel::start() {
  started_ = true;
  const auto arranges = [this](const auto&... providers) {
    (follow(providers, [this](const auto&) { arrange(); }), ...);
  };
  arranges(providers::roomNotifierProvider, providers::roomViewPrefsProvider,
           providers::currentScreenSharerProvider, providers::raisedHandsProvider,
           providers::reactionsProvider, providers::displayPrefsProvider,
           providers::authNotifierProvider,
           providers::deviceButtonProvider(media::TrackSource::microphone));
  follow(providers::waitingRoomParticipantsNotifierProvider,
         [this](const auto&) { Q_EMIT waitingChanged(); });
  follow(providers::cameraIsFrontProvider, [this](const auto&) { Q_EMIT changed(); });
}

void MiniModel::setSize(QSizeF size) {
  if (std::exchange(size_, size) != size) arrange();
}

void MiniModel::arrange() {
  if (!started_ || size_.isEmpty()) return;
  const auto room = container().read(providers::roomNotifierProvider);
  const auto& all = room.participants();
  const auto context = readTileContext(container());

  people_.listen(all);
  const auto chosen = people_.choose(
      all, room_layout::visibleUnderViewPrefs(
               all, context.view, container().read(providers::currentScreenSharerProvider)));
  const auto places = placeMiniTiles(static_cast<int>(chosen.size()), size_);
  QList<StageTile> tiles;
  QMap<QString, QSize> inSight;
  for (int i = 0; i < chosen.size(); ++i) {
    auto tile = describeTile(all[chosen[i]], context);
    tile.place = places[i];
    inSight.insert(tile.sid, (tile.place.size() * pixelRatio_).toSize());
    tiles += tile;
  }
  tiles_.setRows(tiles);
  if (std::exchange(inSight_, inSight) != inSight)
    container().read(providers::remoteSubscriptionsProvider)->updateVideoSubscriptions(inSight_);
  Q_EMIT changed();
}

QString MiniModel::appName() const { return config::BrandConfig::current().appName; }

bool MiniModel::localIsMirrored() const {
  return container().read(providers::cameraIsFrontProvider);
}

std::optional<providers::WaitingParticipant> MiniModel::whoWaits() const {
  const auto people =
      container().read(providers::waitingRoomParticipantsNotifierProvider).participants;
  return people.isEmpty() ? std::nullopt : std::optional(people.last());
}

QString MiniModel::waiting() const {
  const auto one = whoWaits();
  return one ? one->knocks() : QString();
}

QString MiniModel::newcomer() const {
  const auto one = whoWaits();
  return one ? one->participantKey : QString();
}

bool MiniModel::isSharing() const {
  return container().read(providers::roomNotifierProvider).isScreenShareEnabled();
}

bool MiniModel::isReconnecting() const {
  return container().read(providers::roomNotifierProvider).isReconnecting();
}

void MiniModel::admit(const QString& key) {
  kit::spawn(container().holder(providers::waitingRoomParticipantsNotifierProvider)->admit(key),
             u"[room] letting somebody in"_s);
}

void MiniModel::toggleFit(const QString& identity) {
  container().holder(providers::roomViewPrefsProvider)->toggleFit(identity);
}

void MiniModel::stopSharing() {
  kit::spawn(container().read(providers::screenSharingProvider)->setScreenShareEnabled(false),
             u"[room] ending the shared screen"_s);
}

}  // namespace ui
