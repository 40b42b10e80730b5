// One person on the stage as the tile draws him.
#pragma once

#include <QColor>
#include <QRectF>

#include "kit/state/basics.h"
#include "media/media_types.h"
#include "media/video_item/video_view.h"
#include "providers/room_view/view_prefs.h"
#include "providers/signals/reactions.h"
#include "ui/model/keyed_list_model.h"

namespace ui {

struct StageTile {
  QString sid;
  QString identity;
  QString name;  // empty when nobody told one
  QString pictureUrl;
  bool isLocal = false;
  bool isPhone = false;
  bool muted = false;
  bool encrypted = false;
  bool speaking = false;
  bool handRaised = false;
  bool pinned = false;
  bool fitFlipped = false;
  media::VideoSource video;
  qreal videoAspect = 0;  // as announced; 0 when nobody knows
  QString reactionId;
  QString reaction;

  QRectF place;
  bool floats = false;   // above the others
  bool scrolls = false;  // stands in the strip, which can be longer than the stage

  bool operator==(const StageTile&) const = default;
};

using StageTiles = KeyedListModel<StageTile>;
QList<StageTiles::Column> stageTileColumns();

// What of the surroundings matters for the tiles.
struct TileContext {
  providers::RoomViewPrefs view;
  QSet<QString> raisedHands;
  QList<providers::ReactionEvent> reactions;  // oldest first
  QString ownPicture;
  bool isHeard = false;  // the user himself
};

TileContext readTileContext(const kit::state::Reader& values);

StageTile describeTile(const media::Participant& person, const TileContext& context);

// The address that somebody's metadata names for his picture; empty without one.
QString pictureUrlOf(const media::Participant& person);

}  // namespace ui
