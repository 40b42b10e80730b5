#include "stage_tile.h"
#include "providers/rights/person_facts.h"

#include <algorithm>

#include <QRegularExpression>

#include "providers/account/auth_notifier.h"
#include "providers/choices/switches.h"
#include "providers/devices/device_button.h"
#include "providers/room_session/hand_raise.h"
#include "ui/room/layout/person.h"

using namespace Qt::StringLiterals;

namespace ui {
namespace {

template <typename Field>
StageTiles::Column column(const char* role, Field StageTile::*field) {
  return {role, [field](const StageTile& tile) { return QVariant::fromValue(tile.*field); }};
}

}  // namespace

QList<StageTiles::Column> stageTileColumns() {
  return {column("sid", &StageTile::sid),
          column("identity", &StageTile::identity),
          column("name", &StageTile::name),
          column("pictureUrl", &StageTile::pictureUrl),
          column("isLocal", &StageTile::isLocal),
          column("isPhone", &StageTile::isPhone),
          column("muted", &StageTile::muted),
          column("encrypted", &StageTile::encrypted),
          column("speaking", &StageTile::speaking),
          column("handRaised", &StageTile::handRaised),
          column("pinned", &StageTile::pinned),
          column("fitFlipped", &StageTile::fitFlipped),
          column("video", &StageTile::video),
          column("videoAspect", &StageTile::videoAspect),
          column("reactionId", &StageTile::reactionId),
          column("reaction", &StageTile::reaction),
          column("place", &StageTile::place),
          column("floats", &StageTile::floats),
          column("scrolls", &StageTile::scrolls)};
}

TileContext readTileContext(const kit::state::Reader& values) {
  const auto microphone = providers::deviceButtonProvider(media::TrackSource::microphone);
  TileContext context{.view = values.read(providers::roomViewPrefsProvider),
                      .raisedHands = values.read(providers::raisedHandsProvider),
                      .isHeard = values.read(microphone).on};
  if (values.read(providers::displayPrefsProvider).showReactions)
    context.reactions = values.read(providers::reactionsProvider);
  if (const auto user = values.read(providers::authNotifierProvider).user())
    context.ownPicture = user->profilePictureUrl.value_or(QString());
  return context;
}

StageTile describeTile(const media::Participant& person, const TileContext& context) {
  StageTile tile{.sid = person.sid,
                 .identity = person.identity,
                 .name = room_layout::displayNameOf(person),
                 .isLocal = person.isLocal,
                 .isPhone = person.isPhone(),
                 .muted = person.isLocal ? !context.isHeard : room_layout::isMuted(person),
                 .encrypted = room_layout::isEncrypted(person),
                 .speaking = providers::showAsSpeaking(person),
                 .handRaised = context.raisedHands.contains(person.identity),
                 .fitFlipped = context.view.hasFlippedFit(person.identity)};
  tile.pictureUrl =
      person.isLocal && !context.ownPicture.isEmpty() ? context.ownPicture : pictureUrlOf(person);
  if (const auto* const video = room_layout::tileVideo(person)) {
    tile.video = media::VideoSource(video->track);
    if (!video->size.isEmpty())
      tile.videoAspect = static_cast<qreal>(video->size.width()) / video->size.height();
  }
  const auto newest = std::find_if(
      context.reactions.crbegin(), context.reactions.crend(),
      [&](const auto& one) { return !one.identity.isEmpty() && one.identity == person.identity; });
  if (newest != context.reactions.crend()) {
    tile.reactionId = newest->id;
    tile.reaction = newest->emoji;
  }
  return tile;
}

QString pictureUrlOf(const media::Participant& person) {
  static const QRegularExpression entry(uR"re("avatarUrl"\s*:\s*"([^"]+)")re"_s);
  return person.metadata.isEmpty() ? QString() : entry.match(person.metadata).captured(1);
}

}  // namespace ui
