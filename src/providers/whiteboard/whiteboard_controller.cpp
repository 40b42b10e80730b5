#include "providers/whiteboard/whiteboard_controller.h"

#include <cmath>

#include "core/session_flags.h"
#include "kit/state/basics.h"
#include "providers/joining/breakout_rooms.h"
#include "providers/realtime/websocket_provider.h"
#include "providers/rights/effective_host.h"
#include "providers/rights/own_place.h"
#include "providers/rights/person_facts.h"
#include "providers/room_session/leaders.h"
#include "providers/room_session/room_notifier.h"
#include "providers/signals/co_hosts.h"
#include "providers/whiteboard/board_sync.h"
#include "providers/whiteboard/ink_channel.h"
#include "providers/whiteboard/kept_drawings.h"
#include "services/realtime/ws_destinations.h"
#include "whiteboard/painter.h"

using namespace std::chrono_literals;
using namespace Qt::StringLiterals;
using namespace whiteboard;

namespace providers {
namespace {

constexpr kit::Duration livePause = 50ms;
constexpr kit::Duration reapEvery = 2s;
constexpr kit::Duration closingPatience = 10s;
constexpr kit::Duration endingPatience = 5s;
constexpr kit::Duration syncPatience = 10s;
constexpr double leastStep = 0.0015;
constexpr qsizetype mostPoints = 10'000;  // of a stroke that is drawn here
constexpr QSizeF anySurface(1600, 900);

bool isDue(std::optional<kit::Duration>& last, kit::Duration now) {
  if (last && now - *last < livePause) return false;
  last = now;
  return true;
}

double distance(QPointF a, QPointF b) { return std::hypot(a.x() - b.x(), a.y() - b.y()); }

}  // namespace

WhiteboardController::~WhiteboardController() = default;

// --- Beginning and surroundings ---

WhiteboardState WhiteboardController::build() {
  clock_ = ref().read(kit::clockProvider);
  board_ = std::make_shared<WbBoard>();
  channel_ = std::make_shared<InkChannel>(clock_);
  kept_ = ref().read(keptDrawingsProvider);
  view_ = ref().keep(whiteboardViewportProvider(meetingId_));
  reaper_ = clock_->every(reapEvery, [this] {
    if (company_.reap(clock_->monotonic())) liveChanged();
  });
  ref().onDispose([this] {
    letGoOfBoard(channel_->hasDelivered());
    roomEvents_.end();
    reaper_.cancel();
    farewell_.cancel();
    answer_.cancel();
    silence_.cancel();
    frames_.cancel();
    leaders_.cancel();
    view_.cancel();
  });
  // What follows changes this state.
  kit::postNextTurn([this, weak = weak_from_this()] {
    const auto kept = weak.lock();
    if (kept && alive()) followSurroundings();
  });
  return {.board = board_};
}

void WhiteboardController::followSurroundings() {
  const auto now = kit::Fire::atOnceToo;
  ref().listen(
      effectiveHostProvider, [this](const bool*, bool leads) { setModerator(leads); }, now);
  ref().listen(
      breakoutNotifierProvider(meetingId_),
      [this](const auto*, const BreakoutState& rooms) { onRoomChanged(rooms.currentRoomId); }, now);
  ref().listen(
      roomNotifierProvider, [this](const auto*, const RoomState&) { followRoom(); }, now);
  ref().listen(core::signInEndsProvider, [this](const auto*, const auto&) { leaveBoard(); });
  const auto channel = ref().holder(webSocketNotifierProvider);
  frames_ = channel->subscribe(services::WsDestinations::meetingEvents(meetingId_),
                               [this](const auto& frame) { onFrame(frame); });
  ref().listen(webSocketNotifierProvider, withEachConnection([this] { onWebSocketConnected(); }));
  requestSync();
}

void WhiteboardController::followRoom() {
  const auto state = ref().read(roomNotifierProvider);
  if (const auto* token = state.token()) {
    const QString identity = ref().read(ownPlaceProvider).self.identity;
    if (identity != this->state().myIdentity)
      change([&](WhiteboardState& next) { next.myIdentity = identity; });
    if (token->chatToken) chatToken_ = *token->chatToken;
    if (sync_) sync_->setChatToken(chatToken_);
  }
  attachRoom(state.room());
}

void WhiteboardController::attachRoom(std::shared_ptr<media::MediaRoom> room) {
  if (room == room_) return;
  const auto kept = self();
  room_ = std::move(room);
  roomEvents_.end();
  assembler_.clear();
  channel_->attach(room_);
  // Nobody has to look at the board for it to follow the meeting.
  alive_ = room_ ? ref().keepSelf() : kit::Subscription();
  if (!room_) return;
  roomEvents_ = room_->events().listen([this](const auto& event) { onRoomEvent(event); });
  if (!sync_) return;
  sync_->interrupted();
  takeBack();
  requestSync();
}

void WhiteboardController::onRoomChanged(std::optional<std::int64_t> breakoutRoomId) {
  if (breakoutRoomId == breakoutRoomId_) return;
  breakoutRoomId_ = breakoutRoomId;
  leaveBoard();
  requestSync();
}

void WhiteboardController::setModerator(bool isModerator) {
  hasLed_ |= isModerator;
  if (isModerator != state().isModerator)
    change([&](WhiteboardState& next) { next.isModerator = isModerator; });
  if (isModerator) takeBack();
}

// --- The session ---

void WhiteboardController::requestSync(int more) {
  const auto line = ref().holder(webSocketNotifierProvider);
  line->send(kit::Json::object(), u"/app/meeting/%1/whiteboard/sync"_s.arg(meetingId_));
  // Some services say nothing when no board is open. A dead line is found out by the last time.
  silence_ = clock_->after(syncPatience, [this, more] {
    if (!state().session || !ref().read(webSocketNotifierProvider).isConnected()) return;
    const bool isUsed = !company_.cursors().isEmpty();
    if (more > 0 || isUsed) return requestSync(more - 1);
    leaveBoard();
  });
}

bool WhiteboardController::send(const WhiteboardSession& session) {
  return ref()
      .holder(webSocketNotifierProvider)
      ->send({{"type", "WHITEBOARD"}, {"session", session.toJson()}},
             u"/app/meeting/%1/whiteboard"_s.arg(meetingId_));
}

void WhiteboardController::onFrame(const services::StompFrame& frame) {
  if (frame.body.isEmpty()) return;
  try {
    const auto json = kit::parseJson(frame.body);
    if (!json) throw std::runtime_error("no JSON");
    const auto* session = kit::member(*json, "session");
    if (kit::textMember(*json, "type") == u"WHITEBOARD"_s && session && session->is_object())
      onSession(WhiteboardSession::fromJson(*session));
  } catch (const std::exception&) {
    kit::logWarning(u"Failed to parse whiteboard frame: "_s + kit::currentErrorText());
  }
}

void WhiteboardController::onSession(const WhiteboardSession& session) {
  if (session.breakoutRoomId != breakoutRoomId_) return;
  silence_.cancel();
  const QString toClose = std::exchange(toClose_, {});
  if (session.isOpen() && session.boardUuid == toClose) {
    setClosing(WbClosing::no);
    close().detach();
  }
  const auto current = state().session;
  const bool isSame = session.isOpen() && current && current->boardUuid == session.boardUuid;
  if (isSame) channel_->sameBoard();
  // The service repeats the session for whoever asks, which is who has just come.
  if (current == session) return sync_->somebodyCame();
  if (!session.isOpen()) return leaveBoard();
  if (!isSame) return openBoard(session);
  change([&](WhiteboardState& next) { next.session = session; });
  sync_->setTitle(session.title.value_or(QString()));
  if (board_->epoch() >= session.epoch) return;
  take({{.id = u"_session"_s, .epoch = session.epoch, .what = WbClear()}}, Erases::anybodys);
  sync_->drawnByOthers();
}

void WhiteboardController::openBoard(const WhiteboardSession& session) {
  reset(session.epoch);
  hasLed_ = state().isModerator;
  change([&](WhiteboardState& next) { next.session = session; });
  leaders_ = ref().subscribe(
      leadersAreGoneProvider(session.openedByChatId.value_or(QString())),
      [this](const bool*, bool areGone) {
        change([&](WhiteboardState& next) { next.isAbandoned = areGone; });
      },
      kit::Fire::atOnceToo);
  sync_ = std::make_shared<BoardSync>(ref(), meetingId_, session.boardUuid, board_,
                                      [this] { boardChanged(); });
  sync_->setTitle(session.title.value_or(QString()));
  sync_->setChatToken(chatToken_);
  sync_->interrupted();
  takeBack();
}

// What somebody drew here before he left, and the service has not got yet, is on the board again.
// The others may never have got it.
void WhiteboardController::takeBack() {
  if (!room_ || !state().canDraw()) return;
  auto [marks, kept] = kept_->takeOut(meetingId_, boardUuid());
  marks.apply({.epoch = board_->epoch(), .what = WbClear()});
  if (board_->merge(marks)) boardChanged();
  const auto drawn = marks.ops();
  // What he sends the others take for his.
  for (const auto& op : drawn)
    if (op.by == state().myIdentity) channel_->commit(op);
  if (!drawn.isEmpty()) sync_->drawnHere(drawn);
  erase(marks.erased());
  sync_->alsoKept(std::move(kept));
}

void WhiteboardController::leaveBoard() {
  if (!state().session) return;
  reset(0);
  change([](WhiteboardState& next) { next.session.reset(); });
}

void WhiteboardController::letGoOfBoard(bool othersHaveAll) {
  if (const auto sync = std::exchange(sync_, nullptr)) sync->letGo(*kept_, hasLed_, othersHaveAll);
}

void WhiteboardController::reset(std::int64_t epoch) {
  // A stroke that ends with the board stays here: it would arrive on the others' next one.
  const bool othersHaveAll = !activeStroke_ && channel_->hasDelivered();
  channel_->attach(nullptr);
  endStroke();
  letGoOfBoard(othersHaveAll);
  channel_->attach(room_);
  channel_->anotherBoard();
  assembler_.clear();
  company_.clear();
  activeStroke_.reset();
  erased_ = {};
  board_ = std::make_shared<WbBoard>(epoch);
  closings_.next();
  answer_.cancel();
  setClosing(WbClosing::no);
  resetView();
  boardChanged();
}

bool WhiteboardController::open() {
  if (!state().isModerator) return true;
  const auto now = clock_->now().millis();
  const auto me = state().myIdentity;
  return send({.boardUuid = QString::number(now) + u'_' + (me.isEmpty() ? u"host"_s : me),
               .state = u"open"_s,
               .openedAtMs = now});
}

kit::Task<> WhiteboardController::close(bool evenUnsaved) {
  const auto kept = self();
  if (!state().isModerator || !state().isOpen() || state().closing == WbClosing::running) co_return;
  answer_.cancel();
  setClosing(WbClosing::running);
  const auto attempt = closings_.next();
  const auto sync = sync_;
  const bool isSaved = co_await sync->save(closingPatience);
  if (!alive() || !attempt.current()) co_return;
  if (!state().isModerator) co_return setClosing(WbClosing::no);
  if (!isSaved && !evenUnsaved) co_return setClosing(WbClosing::unsaved);
  answer_ = clock_->after(closingPatience, [this] { setClosing(WbClosing::failed); });
  if (!send({})) toClose_ = state().session->boardUuid;
}

kit::Task<> WhiteboardController::saveLast() {
  const auto kept = self();
  const auto sync = sync_;
  if (!sync) co_return;
  setClosing(WbClosing::running);
  co_await sync->save(endingPatience);
  if (!alive() || sync != sync_) co_return;
  setClosing(WbClosing::no);
  // Some services would show it to the next visitors. What a slow line has not saved yet is kept,
  // and saved later.
  send({});
}

void WhiteboardController::setClosing(WbClosing closing) {
  change([&](WhiteboardState& next) { next.closing = closing; });
}

bool WhiteboardController::clear() {
  if (!state().isModerator || !state().isOpen()) return true;
  auto op = newOp(WbClear());
  auto session = *state().session;
  session.epoch = ++op.epoch;
  if (!send(session)) return false;
  board_->expectClear(op.epoch);
  channel_->commit(op);
  return true;
}

void WhiteboardController::setAllowAllDraw(bool allow) {
  if (!state().isModerator || !state().isOpen()) return;
  auto session = *state().session;
  session.allowAllDraw = allow;
  send(session);
}

void WhiteboardController::clearParticipantInk() {
  if (!state().isModerator || !room_) return;
  const auto me = state().myIdentity;
  QStringList ids;
  for (const auto& mark : board_->marks())
    if (mark->op.by != me && !isModerator(mark->op.by)) ids += mark->op.id;
  erase(ids);
}

// --- What the others do ---

void WhiteboardController::onRoomEvent(const media::RoomEvent& event) {
  if (const auto* data = std::get_if<media::event::DataReceived>(&event)) return receive(*data);
  if (const auto* gone = std::get_if<media::event::ParticipantDisconnected>(&event)) {
    assembler_.forget(gone->identity);
    if (company_.left(gone->identity)) liveChanged();
  } else if (std::holds_alternative<media::event::Reconnecting>(event)) {
    if (sync_) sync_->cutOff();
  } else if (std::holds_alternative<media::event::Reconnected>(event)) {
    channel_->connectionReturned();
    if (sync_) sync_->interrupted();
    requestSync();
  }
}

bool WhiteboardController::isModerator(const QString& identity) const {
  if (!room_) return false;
  const auto& people = room_->remoteParticipants();
  const auto found = std::ranges::find(people, identity, &media::Participant::identity);
  return found != people.end() && leadsMeeting(*found, ref().read(coHostProvider));
}

void WhiteboardController::receive(const media::event::DataReceived& packet) {
  const bool isLive = packet.topic == QLatin1String(liveTopic);
  if (!state().isOpen() || (!isLive && packet.topic != QLatin1String(committedTopic))) return;
  const auto& people = room_->remoteParticipants();
  const auto sender = std::ranges::find(people, packet.identity, &media::Participant::identity);
  if (sender != people.end() && waitsToBeLetIn(*sender)) return;
  if (!(isLive ? liveAllowed_ : marksAllowed_).take(packet.identity, clock_->monotonic())) {
    // What is missing here comes with the service's copy.
    if (!isLive) sync_->drawnByOthers();
    return;
  }
  const auto json = wbDecode(packet.data);
  if (!json || (!state().session->allowAllDraw && !isModerator(packet.identity))) return;
  if (!isLive) return receiveCommitted(*json, packet.identity);
  const QString name = sender == people.end() ? QString() : sender->name;
  if (company_.take(*json, {packet.identity, name}, clock_->monotonic())) liveChanged();
}

void WhiteboardController::receiveCommitted(const kit::Json& packet, const QString& sender) {
  const auto op = assembler_.feed(packet, sender, clock_->monotonic());
  if (!op) return;
  const bool leads = isModerator(sender);
  if (op->as<WbClear>()) {
    // The session tells of it, too: so it holds for everybody or for nobody.
    if (leads) board_->expectClear(op->epoch);
    return;
  }
  if (take({*op}, leads ? Erases::anybodys : Erases::own)) sync_->drawnByOthers();
}

// --- Operations ---

// Ids carry the time, and the time orders the marks: a new one comes after all that are seen, and
// after what was erased.
std::int64_t WhiteboardController::newTime() const {
  return std::max({clock_->now().micros(), board_->newestTime() + 1, erased_.newestTime() + 1});
}

WbOp WhiteboardController::newOp(decltype(WbOp::what) what) {
  const auto me = state().myIdentity;
  const QString id = (me.isEmpty() ? u"me"_s : me) + u'_' + QString::number(newTime()) + u'_' +
                     QString::number(lastId_++);
  return {id, me, board_->newestEpoch(), std::move(what)};
}

bool WhiteboardController::take(const QList<WbOp>& ops, Erases erases) {
  bool changed = false, wasPreview = false;
  for (const auto& op : ops) {
    wasPreview |= company_.committed(op);
    changed |= board_->apply(op, erases);
    if (op.as<WbClear>()) erased_ = {};
    if (op.as<WbClear>() && activeStroke_ && activeStroke_->epoch < op.epoch) activeStroke_.reset();
  }
  if (changed || wasPreview) boardChanged();
  return changed;
}

// Drawing may have been forbidden since the stroke began.
void WhiteboardController::commit(const QList<WbOp>& ops) {
  if (!state().canDraw()) return liveChanged();
  take(ops, state().isModerator ? Erases::anybodys : Erases::own);
  for (const auto& op : ops) channel_->commit(op);
  sync_->drawnHere(ops);
}

void WhiteboardController::beginStroke(QPointF at) {
  const auto tool = state().tool;
  if (!state().canDraw() || tool.tool == WbTool::text) return;
  erasedAt_.reset();
  if (tool.tool == WbTool::eraser) return eraseTowards(at);
  const bool isHighlighter = tool.tool == WbTool::highlighter;
  activeStroke_ =
      newOp(WbStroke{.color = tool.color,
                     .width = tool.width * (isHighlighter ? 4 : 1),
                     .tool = isHighlighter ? WbStrokeTool::highlighter : WbStrokeTool::pen,
                     .points = {onGrid(at)}});
  previewed_ = 0;
  liveChanged();
}

void WhiteboardController::extendStroke(QPointF at) {
  if (state().tool.tool == WbTool::eraser) return eraseTowards(at);
  if (!activeStroke_) return;
  auto& points = std::get<WbStroke>(activeStroke_->what).points;
  if (distance(at, points.last()) * viewport().scale < leastStep) return;
  points += onGrid(at);
  liveChanged();
  sendPreview();
  if (points.size() < mostPoints) return;
  // Who draws on and on goes on with a new stroke.
  endStroke();
  beginStroke(at);
}

void WhiteboardController::sendPreview() {
  const auto& stroke = std::get<WbStroke>(activeStroke_->what);
  if (stroke.points.size() == previewed_ || !isDue(lastPreview_, clock_->monotonic())) return;
  WbLivePacket packet{activeStroke_->id, stroke, previewed_};
  packet.stroke.points = stroke.points.mid(previewed_);
  previewed_ = stroke.points.size();
  channel_->show(packet.toJson());
}

void WhiteboardController::endStroke() {
  if (!activeStroke_) return;
  auto op = *std::exchange(activeStroke_, std::nullopt);
  auto& stroke = std::get<WbStroke>(op.what);
  if (stroke.points.size() < 2) stroke.points += onGrid(stroke.points.first() + QPointF(0.0005, 0));
  commit({op});
  stroke.points.clear();
  channel_->show(WbLivePacket{op.id, stroke, 0, true}.toJson());
}

void WhiteboardController::cancelStroke() {
  if (!activeStroke_) return;
  activeStroke_.reset();
  liveChanged();
}

void WhiteboardController::addShape(WbShapeKind kind, QPointF a, QPointF b) {
  const auto tool = state().tool;
  if (state().canDraw())
    commit({newOp(WbShape{tool.color, tool.width, kind, onGrid(a), onGrid(b)})});
}

void WhiteboardController::addText(const QString& text, QPointF at) {
  const QString written = text.trimmed().left(Limits::textLength);
  if (state().canDraw() && !written.isEmpty())
    commit({newOp(WbText{.color = state().tool.color, .at = onGrid(at), .text = written})});
}

// Whoever has erased too much wants it back, and loses nothing else by that.
void WhiteboardController::undo() {
  const auto last = board_->lastBy(state().myIdentity);
  if (erased_.newestTime() > (last ? last->madeAt : 0))
    return commit(erased_.takeLast(state().myIdentity));
  if (last) erase({last->op.id});
}

void WhiteboardController::erase(const QStringList& ids) {
  if (!ids.isEmpty()) commit({newOp(WbErase{ids})});
}

// A quick hand leaves gaps between two events: the eraser also clears the way between them.
void WhiteboardController::eraseTowards(QPointF at) {
  if (!state().canDraw()) return;
  const double radius = (state().tool.width * 4 + 0.01) / viewport().scale;
  if (!erasedAt_) erased_.eraserDown(newTime());
  const QPointF from = std::exchange(erasedAt_, at).value_or(at);
  const int steps = std::clamp(static_cast<int>(distance(from, at) / radius), 1, 64);
  QSet<QString> hit;
  for (int i = 1; i <= steps; ++i)
    for (const auto& id : board_->hitTest(from + (at - from) * i / steps, radius)) hit += id;
  if (hit.isEmpty()) return;
  const bool mayAll = state().isModerator;
  const auto me = state().myIdentity;
  QStringList ids;
  for (const auto& mark : board_->marks()) {
    if (!hit.contains(mark->op.id) || (!mayAll && mark->op.by != me)) continue;
    ids += mark->op.id;
    erased_.add(mark);
  }
  erase(ids);
}

void WhiteboardController::sendCursor(std::optional<QPointF> at) {
  farewell_.cancel();
  if (!isDue(lastCursor_, clock_->monotonic())) {
    // A later point makes up for a lost one; nothing follows a farewell.
    if (!at) farewell_ = clock_->after(livePause, [this] { sendCursor(std::nullopt); });
    return;
  }
  channel_->show(WbCursorPacket{at, activeStroke_.has_value()}.toJson());
}

// --- Tools and view ---

void WhiteboardController::setTool(WbTool tool) {
  change([&](WhiteboardState& next) { next.tool.tool = tool; });
}
void WhiteboardController::setColor(std::uint32_t color) {
  change([&](WhiteboardState& next) { next.tool.color = color; });
}
void WhiteboardController::setWidth(double width) {
  change([&](WhiteboardState& next) { next.tool.width = width; });
}

WbViewport WhiteboardController::viewport() const {
  return ref().read(whiteboardViewportProvider(meetingId_));
}
void WhiteboardController::setViewport(const WbViewport& view) {
  ref().set(whiteboardViewportProvider(meetingId_), view);
}
void WhiteboardController::zoomBy(double factor) {
  const auto view = viewport();
  const QPointF centre(anySurface.width() / 2, anySurface.height() / 2);
  setViewport(view.zoomedAt(centre, anySurface, view.scale * factor));
}
void WhiteboardController::fitToContent() {
  setViewport(WbViewport::fitTo(contentBounds(board_->marks())));
}

// --- New states ---

template <typename Change>
void WhiteboardController::change(Change&& change) {
  auto next = state();
  change(next);
  next.canUndo = erased_.newestTime() > 0 || board_->lastBy(next.myIdentity);
  setState(std::move(next));
}

void WhiteboardController::boardChanged() {
  change([&](WhiteboardState& next) {
    next.board = board_;
    ++next.revision;
    ++next.liveRevision;
    next.previews = company_.previews();
    next.cursors = company_.cursors();
  });
}

void WhiteboardController::liveChanged() {
  auto next = state();
  ++next.liveRevision;
  next.previews = company_.previews();
  next.cursors = company_.cursors();
  setState(std::move(next));
}

const kit::Family<kit::NotifierProvider<WhiteboardController>, QString> whiteboardNotifierProvider{
    "whiteboard", kit::Keep::whileUsed};
const kit::Family<kit::Cell<WbViewport>, QString> whiteboardViewportProvider{
    "whiteboardViewport", WbViewport(), kit::Keep::whileUsed};

}  // namespace providers
