#include "stage_model.h"
#include "providers/rights/person_facts.h"

#include <cmath>

#include "kit/state/basics.h"
#include "kit/tasks.h"
#include "media/video_item/picture_pace.h"
#include "providers/account/auth_notifier.h"
#include "providers/choices/gallery_page_size.h"
#include "providers/choices/switches.h"
#include "providers/devices/device_button.h"
#include "providers/devices/device_providers.h"
#include "providers/devices/remote_subscriptions.h"
#include "providers/devices/room_media_values.h"
#include "providers/rights/rights.h"
#include "providers/room_session/attendance.h"
#include "providers/room_session/hand_raise.h"
#include "providers/room_session/room_notifier.h"
#include "providers/room_view/room_view.h"
#include "providers/shared_media/shared_media_controller.h"
#include "providers/whiteboard/whiteboard_controller.h"
#include "ui/pages/whiteboard/closing_whiteboard.h"
#include "ui/room/layout/person.h"

namespace ui {

using media::PicturePace;

namespace {

FocusStage::People describeOrder(const room_layout::People& all, const QList<int>& visible,
                                 const providers::RoomViewPrefs& view, const QString& held) {
  FocusStage::People people;
  people.reserve(visible.size());
  for (const int i : visible)
    people += {.sid = all[i].sid,
               .isLocal = all[i].isLocal,
               .speaks = providers::showAsSpeaking(all[i]),
               .pinned = view.isPinned(all[i].identity),
               .held = all[i].sid == held};
  return people;
}

QList<int> pinnedPositions(const room_layout::People& all, const QList<int>& visible,
                           const QStringList& identities) {
  QList<int> positions;
  for (const auto& identity : identities)
    for (int i = 0; i < visible.size(); ++i)
      if (all[visible[i]].identity == identity) positions += i;
  return positions;
}

}  // namespace

StageModel::StageModel()
    : tiles_([](const StageTile& tile) { return QVariant(tile.sid); }, stageTileColumns()) {
  connect(&PicturePace::instance(), &PicturePace::redraws, this, [this] {
    if (waits_) arrange(Movement::glide);
  });
  turnEnd_.setSingleShot(true);
  turnEnd_.setInterval(300);
  connect(&turnEnd_, &QTimer::timeout, this, [this] {
    gallery_.endTurn();
    arrange(Movement::jump);
  });
}

void StageModel::start() {
  const auto follows = [this](const auto&... providers) {
    (follow(providers, [this](const auto&) { arrangeSoon(); }), ...);
  };
  follows(providers::roomNotifierProvider, providers::roomViewProvider,
          providers::roomViewPrefsProvider, providers::galleryPageSizeProvider,
          providers::currentScreenSharerProvider, providers::screenSharePrefsProvider,
          providers::raisedHandsProvider, providers::reactionsProvider,
          providers::displayPrefsProvider, providers::authNotifierProvider,
          providers::cameraIsFrontProvider,
          providers::deviceButtonProvider(media::TrackSource::microphone));
  keep(container().subscribe(providers::roomViewProvider, [this](const providers::RoomView* before,
                                                                 const providers::RoomView& now) {
    if (before && before->openings != now.openings) Q_EMIT panelWanted();
  }));
  // Whoever is pinned moves to the first page.
  keep(container().subscribe(
      providers::roomViewPrefsProvider,
      [this](const providers::RoomViewPrefs* before, const providers::RoomViewPrefs& now) {
        const bool pins = before && now.pinnedIdentities.size() > before->pinnedIdentities.size();
        if (pins && gallery_.page() > 0) turnPage(-gallery_.page());
      }));
  // Every stroke is a new state of the board.
  follow(providers::whiteboardNotifierProvider(meetingId_), [this](const auto& state) {
    show(board_, {.isOpen = state.isOpen(),
                  .mayEnd = state.isModerator,
                  .isEnding = state.closing == providers::WbClosing::running,
                  .isAbandoned = state.isAbandoned,
                  .title = state.session ? state.session->title.value_or(QString()) : QString()});
  });
  follow(providers::sharedMediaNotifierProvider(meetingId_),
         [this](const auto&) { describeVideo(); });
  follow(providers::mayProvider(providers::Act::lead), [this](bool) { describeVideo(); });
  follow(providers::attendingProvider, [this](bool) { describeVideo(); });
  started_ = true;
  arrange(Movement::jump);
}

void StageModel::show(Subject& subject, Subject next) {
  if (std::exchange(subject, next) != next) arrangeSoon();
}

// A player that nobody sees would still be heard, and tell the others where the video stands.
void StageModel::describeVideo() {
  const auto media = container().holder(providers::sharedMediaNotifierProvider(meetingId_));
  const auto& state = media->state();
  show(video_, {.isOpen = state.isActive() && container().read(providers::attendingProvider),
                .mayEnd = media->mayStop(),
                .title = state.session ? state.session->title.value_or(QString()) : QString()});
}

void StageModel::arrangeSoon() {
  waits_ = true;
  PicturePace::instance().askForChange();
}

void StageModel::setSize(QSizeF size) {
  if (std::exchange(size_, size) != size) arrange(Movement::jump);
}
// While the stage is being arranged it may open that by itself.
void StageModel::setCovered(bool covered) {
  if (std::exchange(covered_, covered) != covered) arrangeSoon();
}
void StageModel::setMirrored(bool mirrored) {
  if (std::exchange(mirrored_, mirrored) != mirrored) arrange(Movement::jump);
}
// The tools come and go with what the stage has just shown: answering at once would be a loop.
void StageModel::setToolsThickness(qreal thickness) {
  if (std::exchange(toolsThickness_, thickness) != thickness) arrangeSoon();
}
void StageModel::setShown(bool shown) {
  if (std::exchange(shown_, shown) != shown) arrange(Movement::jump);
}

QRectF StageModel::turned(const QRectF& area) const {
  if (!mirrored_ || area.isEmpty()) return area;
  return {size_.width() - area.right(), area.top(), area.width(), area.height()};
}

void StageModel::arrange(Movement movement) {
  if (!started_ || size_.isEmpty()) return;
  waits_ = false;
  const auto room = container().read(providers::roomNotifierProvider);
  const auto& all = room.participants();
  const auto view = container().read(providers::roomViewPrefsProvider);
  const auto preferred = container().read(providers::currentScreenSharerProvider);
  const auto* const sharer = room_layout::activeScreenSharer(all, preferred);
  const auto visible = room_layout::visibleUnderViewPrefs(all, view, preferred);
  const auto roomView = container().read(providers::roomViewProvider);

  kind_ = static_cast<Kind>(room_layout::chooseStage(
      {.whiteboardIsOpen = board_.isOpen && !(board_.isAbandoned && sharer),
       .screenIsShared = sharer != nullptr,
       .mediaIsShared = video_.isOpen,
       .speakerView = roomView.mode == providers::StageMode::speaker}));
  wide_ = roomView.wide;
  people_ = static_cast<int>(visible.size());
  localIsMirrored_ = container().read(providers::cameraIsFrontProvider);
  scaleToFit_ = container().read(providers::screenSharePrefsProvider).scaleToFit;

  using enum media::ConnectionQuality;
  const auto* const me = room.localParticipant();
  isStarved_ = me && (me->quality == poor || me->quality == lost);
  const bool isOpen = shown_ && room.isLive();
  plan_ = isOpen ? makePlan(all, visible) : StagePlan();
  describeScreen(all, visible, sharer);
  showTiles(all, visible, movement);
  Q_EMIT changed();
  // Whoever has the window meanwhile asks for other pictures.
  // Only the gallery has pages to tell of.
  const bool pages = isOpen && kind_ == Gallery;
  container()
      .holder(providers::roomViewProvider)
      ->showPage(pages ? plan_.page : 0, pages ? plan_.pages : 1);
  if (!isOpen) return inSight_.clear();
  report(all, visible);
  openFullscreen();
}

StagePlan StageModel::makePlan(const room_layout::People& all, const QList<int>& visible) {
  const auto view = container().read(providers::roomViewPrefsProvider);
  const auto people = describeOrder(all, visible, view, held_);
  const room_layout::StageShape shape{size_, wide_};
  if (kind_ != Gallery) {
    speakerTimer_.cancel();
    return focus_.arrange(
        people, {.kind = static_cast<room_layout::StageKind>(kind_),
                 .stage = shape,
                 .tools = toolsThickness_,
                 .largeStrip = container().read(providers::screenSharePrefsProvider).sideBySide,
                 .pinned = pinnedPositions(all, visible, view.pinnedIdentities)});
  }
  const auto sizes = container().read(providers::galleryPageSizeProvider);
  const GalleryPages::Options options{
      .stage = shape,
      .pageSize = providers::GalleryPageSize::sanitizeFor(wide_ ? sizes.wide : sizes.narrow, wide_),
      .inRoom = static_cast<int>(all.size())};
  gallery_.arrange(people, options);
  const auto clock = container().read(kit::clockProvider);
  const auto again = gallery_.followSpeaker(people, clock->monotonic());
  speakerTimer_ = again ? clock->after(*again, [this] { arrangeSoon(); }) : kit::Timer();
  return gallery_.arrange(people, options);
}

void StageModel::describeScreen(const room_layout::People& all, const QList<int>& visible,
                                const media::Participant* sharer) {
  sharedScreen_ = {};
  speakerName_.clear();
  if (!sharer) return;
  sharedScreen_ = SharedScreen(*sharer, container().read(providers::raisedHandsProvider));
  const auto speaking =
      std::ranges::find_if(visible, [&](int i) { return providers::showAsSpeaking(all[i]); });
  if (speaking != visible.end() && &all[*speaking] != sharer)
    speakerName_ = room_layout::displayNameOf(all[*speaking]);
}

// When a screen appears: whoever changes the setting later goes on seeing the settings.
void StageModel::openFullscreen() {
  const QString sharer = kind_ == Presentation ? sharedScreen_.identity : QString();
  if (std::exchange(sharer_, sharer) == sharer || sharer.isEmpty() || sharedScreen_.isLocal) return;
  if (container().read(providers::screenSharePrefsProvider).enterFullscreenOnView)
    Q_EMIT fullscreenWanted();
}

void StageModel::showTiles(const room_layout::People& all, const QList<int>& visible,
                           Movement movement) {
  const auto context = readTileContext(container());

  QList<StageTile> tiles;
  tiles.reserve(plan_.people.size());
  for (const auto& one : plan_.people) {
    auto tile = describeTile(all[visible[one.index]], context);
    tile.place = turned(one.area);
    tile.floats = one.floats;
    tile.scrolls = one.scrolls;
    tile.pinned = one.pinned;
    tiles += tile;
  }
  // Nothing glides into a stage that has just opened.
  gliding_ = movement == Movement::glide && tiles_.count() > 0;
  Q_EMIT glidingChanged();
  tiles_.setRows(tiles);
}

// Only who is in sight sends his picture, and not larger than it is shown.
void StageModel::report(const room_layout::People& all, const QList<int>& visible) {
  QMap<QString, QSize> inSight;
  for (const auto& one : plan_.people)
    if (one.inSight && !covered_)
      inSight.insert(all[visible[one.index]].sid, (one.area.size() * pixelRatio_).toSize());
  if (std::exchange(inSight_, inSight) != inSight)
    container().read(providers::remoteSubscriptionsProvider)->updateVideoSubscriptions(inSight_);
}

void StageModel::turnPage(int by) {
  if (!gallery_.canTurn(by)) return peekAtPage(0);
  peekAtPage(by);
  gallery_.turn(by, container().read(kit::clockProvider)->monotonic());
  arrange(Movement::glide);
  turnEnd_.start();
}

void StageModel::peekAtPage(int side) {
  turnEnd_.stop();
  if (side == 0) {
    turnEnd_.start();
  } else if (gallery_.canTurn(side)) {
    gallery_.showNeighbour(side);
    arrange(Movement::jump);
  }
}

void StageModel::toggleStrip() {
  focus_.toggleStrip();
  arrange(Movement::glide);
}

void StageModel::scrollStrip(qreal offset) {
  focus_.scrollTo(offset);
  arrange(Movement::jump);
}

void StageModel::end(int kind) {
  if (kind == SharedMedia)
    return container().holder(providers::sharedMediaNotifierProvider(meetingId_))->stop();
  kit::spawn(closeWhiteboard(container(), meetingId_),
             QStringLiteral("[room] closing the whiteboard"));
}

void StageModel::toggleFit(const QString& identity) {
  container().holder(providers::roomViewPrefsProvider)->toggleFit(identity);
}

void StageModel::unpin(const QString& identity) {
  container().holder(providers::roomViewPrefsProvider)->unpin(identity);
}

}  // namespace ui
