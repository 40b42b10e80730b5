#include "media/ffi/room.h"

#include <algorithm>
#include <array>

#include <QTimer>

#include "kit/log.h"
#include "media/ffi/convert.h"
#include "media/late_goodbye.h"
#include "platform/memory.h"

namespace media::ffi {

namespace {

using namespace std::chrono_literals;

constexpr auto goodbyeTakes = 800ms;
constexpr auto othersLeaveWithin = 300ms;
constexpr auto tracksArriveWithin = 2s;
constexpr auto answeredTracksTake = 300ms;
constexpr auto deadLineEndsWithin = 5s;
constexpr auto betweenLooks = 20ms;

// The server has answered, and it is not the token that it dislikes.
bool refusesSingleConnection(const std::string& error) {
  const auto says = [&](const char* text) { return error.find(text) != std::string::npos; };
  return std::ranges::any_of(std::array{"client error", "server error", "handshake error"}, says) &&
         !says("401");
}

MediaError whyNot(SignalProxy& proxy, const std::string& error) {
  if (const auto failure = proxy.failure()) return *failure;
  const bool isBlocked = error.find("wait_pc_connection") != std::string::npos;
  return MediaError(error, isBlocked ? MediaProblem::noPath : MediaProblem::other);
}

}  // namespace

// --- Connecting and leaving ---

kit::Task<std::shared_ptr<MediaRoom>> FfiRoom::connect(QString url, QString token,
                                                       ConnectOptions options,
                                                       std::shared_ptr<AudioOutput> output) {
  const auto proxy = SignalProxy::to(QUrl(url));
  const kit::Completer<std::shared_ptr<MediaRoom>> entered;
  // The library misses a goodbye while it connects, and comes again later.
  proxy->onGoodbye([entered, weak = std::weak_ptr(proxy)](DisconnectReason reason, auto pass) {
    const auto proxy = weak.lock();
    const auto why = whySentAway(reason);
    if (!proxy || !why || entered.done()) return pass();
    proxy->shut(goodbyeMessage);
    entered.fail(MediaError("the server said goodbye", *why));
  });
  entered.follow(enter(proxy, std::move(token), std::move(options), std::move(output)));
  co_return co_await entered;
}

kit::Task<std::shared_ptr<MediaRoom>> FfiRoom::enter(std::shared_ptr<SignalProxy> proxy,
                                                     QString token, ConnectOptions options,
                                                     std::shared_ptr<AudioOutput> output) {
  pb::FfiRequest request;
  auto* const connect = request.mutable_connect();
  connect->set_url(proxy->entrance().toStdString());
  connect->set_token(token.toStdString());
  *connect->mutable_options() = roomOptionsTo(options);
  LateGoodbye::takeBack(token);
  Event answer = co_await Library::instance().call(request);
  // Where a server says "not found" the library turns to two connections by itself.
  if (refusesSingleConnection(answer->connect().error())) {
    connect->mutable_options()->set_single_peer_connection(false);
    answer = co_await Library::instance().call(std::move(request));
  }
  if (answer->connect().has_error()) throw whyNot(*proxy, answer->connect().error());
  proxy->beginToWait();
  const auto room = std::make_shared<FfiRoom>(proxy, std::move(token), answer->connect().result(),
                                              options.asksToReturn, std::move(output));
  room->start();
  co_return room;
}

FfiRoom::FfiRoom(std::shared_ptr<SignalProxy> proxy, QString token,
                 const pb::ConnectCallback::Result& result, bool asksToReturn,
                 std::shared_ptr<AudioOutput> output)
    : proxy_(std::move(proxy)),
      token_(std::move(token)),
      room_(result.room().handle()),
      mirror_(std::make_shared<RoomMirror>(participantOf(result.local_participant().info()))),
      sending_(std::make_shared<Sending>(mirror_, Handle(result.local_participant().handle()))),
      receiving_(mirror_, std::move(output)),
      recording_(result.room().info().active_recording()),
      asksToReturn_(asksToReturn) {
  for (const auto& present : result.participants()) {
    auto& added = addRemote(present.participant().info(), Handle(present.participant().handle()));
    for (const auto& publication : present.publications()) receiving_.add(added, publication);
  }
}

FfiRoom::~FfiRoom() { close(); }

// The library holds its events back until it is told that somebody listens.
void FfiRoom::start() {
  Library& library = Library::instance();
  library.onRoom(room_.id(), [weak = weak_from_this()](const pb::RoomEvent& event) {
    if (const auto self = weak.lock()) self->handle(event);
  });
  proxy_->onGoodbye([weak = weak_from_this()](DisconnectReason reason, auto pass) {
    const auto hear = [](auto weak, auto reason, auto pass) -> kit::Task<> {
      const auto self = weak.lock();
      if (self) co_await self->letTracksArrive();
      // On its way back the library misses it, too.
      const bool isMissed = self && self->room_ && !self->outage_.isOver && whySentAway(reason);
      if (!isMissed) co_return pass();
      self->proxy_->shut(goodbyeMessage);
      self->end(reason);
    };
    hear(weak, reason, std::move(pass)).detach();
  });
  proxy_->onRefusal([weak = weak_from_this()](const QString& sid) {
    if (const auto self = weak.lock()) self->receiving_.refuse(sid);
  });
  pb::FfiRequest ready;
  ready.mutable_ready_for_room_event()->set_room_handle(room_.id());
  library.request(ready);
}

// Lets go of everything inside the library; the last participants stay readable without tracks.
void FfiRoom::close() {
  if (!room_) return;
  Library& library = Library::instance();
  library.onRoom(room_.id(), nullptr);
  if (!mirror_->isOver()) {
    mirror_->connection = ConnectionState::disconnected;
    pb::FfiRequest request;
    request.mutable_disconnect()->set_room_handle(room_.id());
    try {
      library.request(request);
    } catch (const MediaError& error) {
      kit::logDebug(QStringLiteral("leaving a media room: ") + QString::fromUtf8(error.what()));
    }
  }
  sending_->close();
  receiving_.close();
  mirror_->endSpeaking();
  remoteHandles_.clear();
  room_ = Handle();
  proxy_.reset();
  platform::giveMemoryBack();
}

// Whoever is there with a track when one leaves stays in the library for ever, and with him all
// that belongs to the connection. So they leave first, as far as it knows.
kit::Task<> FfiRoom::seeOthersOff() {
  const kit::Completer<> alone;
  const auto others = std::make_shared<size_t>(mirror_->remotes.size());
  Library::instance().onRoom(room_.id(), [alone, others](const pb::RoomEvent& event) {
    Library::instance().dropAllIn(event);
    if (event.has_participant_disconnected() && --*others == 0) alone.complete();
  });
  if (!*others || !proxy_->interject(newsOfLeaving(mirror_->remotes))) co_return;
  QTimer::singleShot(othersLeaveWithin, [alone] { alone.complete(); });
  co_await alone;
}

// A track that is on its way into the room when the library closes the connection ends the program:
// one that is published, or that the library brings back after a new join.
kit::Task<> FfiRoom::letTracksArrive() {
  const auto self = shared_from_this();
  const auto areUnderWay = [this] {
    return outage_.isOver ? sending_->isPublishing() : outage_.join != Outage::Join::none;
  };
  kit::SystemClock clock;
  const auto limit = clock.monotonic() + tracksArriveWithin;
  while (areUnderWay() && clock.monotonic() < limit) co_await kit::sleep(clock, betweenLooks);
  if (areUnderWay()) kit::logDebug(QStringLiteral("[media] a track is still on its way"));
}

kit::Task<> FfiRoom::disconnect() {
  const auto self = shared_from_this();
  if (!room_ || mirror_->isOver()) {
    close();
    co_return;
  }
  mirror_->connection = ConnectionState::disconnected;
  Library::instance().onRoom(room_.id(), [this](const pb::RoomEvent& event) {
    Library::instance().dropAllIn(event);
    outage_.isOver |= event.has_reconnected();
    if (event.has_disconnected()) outage_.join = Outage::Join::none;
  });
  co_await letTracksArrive();
  if (!room_) co_return;
  const bool isConnected = outage_.isOver;
  if (isConnected) co_await seeOthersOff();
  if (!room_) co_return;
  Library::instance().onRoom(room_.id(), nullptr);
  pb::FfiRequest request;
  request.mutable_disconnect()->set_room_handle(room_.id());
  request.mutable_disconnect()->set_reason(pb::CLIENT_INITIATED);
  // Over a dead line the library would wait for its end, and then first take the connection up
  // again, beside whatever has been joined meanwhile. So the goodbye is said in its place: on a
  // line that it has just opened, whose sid nobody knows yet, and on a new one.
  const auto giveUp = [this, proxy = proxy_] {
    proxy->shut(goodbyeMessage);
    LateGoodbye::say(proxy->server(), token_, mirror_->local.sid);
  };
  QTimer patience;
  patience.setSingleShot(true);
  patience.callOnTimeout(giveUp);
  if (isConnected)
    patience.start(goodbyeTakes);
  else
    giveUp();
  // After a new join of its own the library tells of no track before the first one is back. Now
  // that its line has ended no more set out: only those come that the server has answered already.
  if (!isConnected && proxy_->told().isJoin()) {
    kit::SystemClock clock;
    co_await kit::sleep(clock, answeredTracksTake);
    if (!room_) co_return;
  }
  co_await Library::instance().call(std::move(request));
  close();
}

// While the library waits for the server's answer to a new track, up to 10 s, it takes no lost
// connection up again. So no track sets out over a line that a new way out may have cut off, before
// that is heard or the library has noticed. Behind some proxies it has to be told.
kit::Task<Publication> FfiRoom::publish(std::shared_ptr<LocalTrack> track, PublishOptions options) {
  const auto self = shared_from_this();
  const auto isConnected = [this] { return !mirror_->isOver() && outage_.isOver; };
  if (isConnected() && proxy_->mayBeCutOff()) {
    proxy_->call();
    kit::SystemClock clock;
    auto limit = clock.monotonic() + deadLineEndsWithin;
    do {
      co_await kit::sleep(clock, betweenLooks);
      if (clock.monotonic() < limit) continue;
      reconnect();
      limit += deadLineEndsWithin;
    } while (isConnected() && !proxy_->isHeard());
  }
  co_return co_await sending_->publish(std::move(track), std::move(options));
}

// The library then takes the connection up again. Asked to join anew instead, it could miss the
// line first and do both, one after the other. During an outage it may be on its new way already.
void FfiRoom::reconnect() {
  if (!mirror_->isOver() && outage_.isOver) proxy_->interrupt();
}

// The server answers on the way of sound and pictures also while everybody is silent.
kit::Task<SignsOfLife> FfiRoom::signsOfLife() {
  if (!room_) co_return {};
  pb::FfiRequest request;
  request.mutable_get_session_stats()->set_room_handle(room_.id());
  const Event answer = co_await Library::instance().call(std::move(request));
  SignsOfLife signs;
  const auto& all = answer->get_session_stats().result();
  for (const auto* const side : {&all.publisher_stats(), &all.subscriber_stats()})
    for (const auto& entry : *side) {
      const auto& way = entry.candidate_pair().candidate_pair();
      signs.received += way.packets_received() + way.responses_received();
      signs.asked += way.requests_sent();
    }
  co_return signs;
}

// --- After a new join that nobody asked for ---

// The library has joined anew with the token that it still had. Its tracks are in the room already,
// but so far nobody there receives them.
void FfiRoom::joinedAnew() {
  using enum Outage::Join;
  if (outage_.join != none) return;
  mirror_->local.quality = ConnectionQuality::unknown;  // What was said of the lost connection.
  outage_.join = asksToReturn_ ? unconfirmed : confirmed;
  if (asksToReturn_) {
    sending_->holdBack(true);
    setState(ConnectionState::reconnecting);
    tell(event::JoinedAnew{});
  } else if (state() == ConnectionState::connected) {
    sending_->forgetLost();
  }
}

void FfiRoom::confirmReturn() {
  if (outage_.join != Outage::Join::unconfirmed) return;
  outage_.join = Outage::Join::confirmed;
  sending_->holdBack(false);
  if (outage_.isOver) setState(ConnectionState::connected);
}

// --- What happens in the room ---

void FfiRoom::handle(const pb::RoomEvent& event) {
  using Kind = pb::RoomEvent;
  switch (event.message_case()) {
    case Kind::kActiveSpeakersChanged:
      return beginToSpeak(event.active_speakers_changed());
    case Kind::kRoomUpdated:
      return setRecording(event.room_updated().active_recording());
    case Kind::kDataPacketReceived:
      return receiveData(event.data_packet_received());
    case Kind::kReconnecting:
      return connectionLost();
    case Kind::kReconnected:
      outage_.isOver = true;
      // The other events tell it late to whoever sends no track.
      if (proxy_->told().isJoin()) joinedAnew();
      forgetAbsent();
      if (outage_.join != Outage::Join::unconfirmed) setState(ConnectionState::connected);
      return;
    case Kind::kTokenRefreshed:
      token_ = text(event.token_refreshed().token());
      return;
    case Kind::kDisconnected:
      return end(static_cast<DisconnectReason>(event.disconnected().reason()));
    case Kind::kEos:
      return end(DisconnectReason::unknown);
    // Whoever sends these means other programs. Unread they would be kept.
    case Kind::kByteStreamOpened:
    case Kind::kTextStreamOpened:
    case Kind::kDataTrackPublished:
      return Library::instance().dropAllIn(event);
    default:
      handlePeople(event);
      handleTracks(event);
  }
}

// Takes over what is new about somebody, and tells it.
template <typename E, typename Change, typename Apply>
void FfiRoom::renew(const Change& change, Apply apply) {
  const QString identity = text(change.participant_identity());
  if (Participant* const one = mirror_->find(identity)) apply(*one, change);
  tell(E{identity});
}

void FfiRoom::handlePeople(const pb::RoomEvent& event) {
  using Kind = pb::RoomEvent;
  switch (event.message_case()) {
    case Kind::kParticipantConnected:
      return tell(event::ParticipantConnected{
          addRemote(event.participant_connected().info().info(),
                    Handle(event.participant_connected().info().handle()))
              .identity});
    case Kind::kParticipantDisconnected:
      return removeRemote(
          text(event.participant_disconnected().participant_identity()),
          static_cast<DisconnectReason>(event.participant_disconnected().disconnect_reason()));
    case Kind::kParticipantsUpdated:
      for (const auto& info : event.participants_updated().participants()) updateInfo(info);
      return;
    case Kind::kParticipantNameChanged:
      return renew<event::ParticipantNameChanged>(
          event.participant_name_changed(),
          [](Participant& one, const auto& change) { one.name = nameIn(change.name()); });
    case Kind::kParticipantMetadataChanged:
      return renew<event::ParticipantMetadataChanged>(
          event.participant_metadata_changed(),
          [](Participant& one, const auto& change) { one.metadata = text(change.metadata()); });
    case Kind::kParticipantAttributesChanged:
      return renew<event::ParticipantMetadataChanged>(
          event.participant_attributes_changed(), [](Participant& one, const auto& change) {
            one.attributes.clear();
            for (const auto& entry : change.attributes())
              one.attributes.insert(text(entry.key()), text(entry.value()));
          });
    case Kind::kParticipantPermissionChanged:
      return changePermissions(event.participant_permission_changed());
    case Kind::kConnectionQualityChanged:
      return renew<event::ConnectionQualityChanged>(
          event.connection_quality_changed(), [](Participant& one, const auto& change) {
            one.quality = static_cast<ConnectionQuality>(change.quality());
            // Who hears that of himself is back: the server speaks of the last seconds.
            if (one.isLocal && one.quality == ConnectionQuality::lost)
              one.quality = ConnectionQuality::poor;
          });
    default:
      return;
  }
}

void FfiRoom::changePermissions(const pb::ParticipantPermissionChanged& event) {
  renew<event::PermissionsChanged>(event, [](Participant& one, const auto& change) {
    if (change.has_permission()) one.permissions = permissionsOf(change.permission());
  });
  if (text(event.participant_identity()) == mirror_->local.identity) sending_->endForbidden();
}

void FfiRoom::handleTracks(const pb::RoomEvent& event) {
  using Kind = pb::RoomEvent;
  switch (event.message_case()) {
    case Kind::kTrackPublished: {
      const auto& change = event.track_published();
      Participant* const one = mirror_->find(text(change.participant_identity()));
      if (!one || !receiving_.add(*one, change.publication())) return;
      return tell(event::TrackPublished{one->identity, text(change.publication().info().sid())});
    }
    case Kind::kTrackUnpublished:
      return removePublication(text(event.track_unpublished().participant_identity()),
                               text(event.track_unpublished().publication_sid()));
    case Kind::kTrackSubscribed:
      return receiving_.attach(event.track_subscribed());
    case Kind::kTrackUnsubscribed:
      return receiving_.detach(event.track_unsubscribed());
    case Kind::kTrackSubscriptionFailed:
      return receiving_.giveUp(event.track_subscription_failed());
    case Kind::kTrackMuted:
      return followMute(event.track_muted().participant_identity(), event.track_muted().track_sid(),
                        true);
    case Kind::kTrackUnmuted:
      return followMute(event.track_unmuted().participant_identity(),
                        event.track_unmuted().track_sid(), false);
    case Kind::kLocalTrackUnpublished:
      return sending_->unpublished(text(event.local_track_unpublished().publication_sid()));
    case Kind::kLocalTrackRepublished:
      return renewLocal(event.local_track_republished());
    case Kind::kLocalTrackSubscribed:
      return tell(event::LocalTrackSubscribed{text(event.local_track_subscribed().track_sid())});
    default:
      return;
  }
}

Participant& FfiRoom::addRemote(const pb::ParticipantInfo& info, Handle handle) {
  Participant added = participantOf(info);
  const auto former = std::ranges::find(mirror_->remotes, added.identity, &Participant::identity);
  if (former != mirror_->remotes.end()) {
    // Announced again on a new connection: so are his tracks, one by one.
    if (former->sid == added.sid) added.publications = std::move(former->publications);
    mirror_->remotes.erase(former);
  }
  remoteHandles_[added.identity] = std::move(handle);
  return insertByJoining(mirror_->remotes, std::move(added));
}

void FfiRoom::removeRemote(const QString& identity, DisconnectReason reason) {
  remoteHandles_.erase(identity);
  if (!outage_.isOver) return;
  const auto gone = std::ranges::find(mirror_->remotes, identity, &Participant::identity);
  if (gone == mirror_->remotes.end()) return;
  receiving_.forget(*gone);
  mirror_->remotes.erase(gone);
  tell(event::ParticipantDisconnected{identity, reason});
}

// With a lost connection the library lets go of everybody and everything. Who has really gone is
// known when it is back: by then it has announced the others again.
void FfiRoom::forgetAbsent() {
  for (const Participant& one : std::vector(mirror_->remotes)) {
    if (!remoteHandles_.contains(one.identity))
      removeRemote(one.identity, DisconnectReason::unknown);
    else
      for (const Publication& track : one.publications)
        if (!receiving_.holds(track.sid)) removePublication(one.identity, track.sid);
  }
}

// A repeated description: the events tell the changes, but a new sid after a reconnect comes only
// so.
void FfiRoom::updateInfo(const pb::ParticipantInfo& info) {
  Participant* const one = mirror_->find(text(info.identity()));
  if (!one || one->sid == text(info.sid())) return;
  const QString former = std::exchange(one->sid, text(info.sid()));
  const bool isLocal = one->isLocal;
  tell(event::ParticipantSidChanged{one->identity, former});
  if (isLocal) joinedAnew();
}

void FfiRoom::removePublication(const QString& identity, const QString& sid) {
  receiving_.letGo(sid);
  Participant* const one = outage_.isOver ? mirror_->find(identity) : nullptr;
  if (one &&
      std::erase_if(one->publications, [&](const Publication& track) { return track.sid == sid; }))
    tell(event::TrackUnpublished{identity, sid});
}

void FfiRoom::followMute(const std::string& identity, const std::string& sid, bool muted) {
  Participant* const one = mirror_->find(text(identity));
  Publication* const publication = one ? findPublication(*one, text(sid)) : nullptr;
  if (!publication) return;
  if (one->isLocal)
    sending_->followMute(*publication, muted);
  else
    mirror_->setMuted(*one, *publication, muted);
}

void FfiRoom::beginToSpeak(const pb::ActiveSpeakersChanged& event) {
  QStringList identities;
  for (const auto& identity : event.participant_identities()) identities << text(identity);
  mirror_->beginToSpeak(identities);
}

void FfiRoom::setRecording(bool active) {
  if (active == recording_) return;
  recording_ = active;
  tell(event::RecordingChanged{active});
}

// A full reconnect publishes the same track under a new sid.
void FfiRoom::renewLocal(const pb::LocalTrackRepublished& event) {
  const QString sid = text(event.info().sid());
  if (!sending_->republished(text(event.previous_sid()), sid)) return;
  joinedAnew();
  tell(event::LocalTrackPublished{sid});
}

void FfiRoom::receiveData(const pb::DataPacketReceived& event) {
  if (!event.has_user()) return;
  const Handle owner(event.user().data().handle());
  const auto& bytes = event.user().data().data();
  const QByteArray data(reinterpret_cast<const char*>(bytes.data_ptr()),
                        static_cast<qsizetype>(bytes.data_len()));
  tell(event::DataReceived{text(event.participant_identity()), text(event.user().topic()), data,
                           event.kind() == pb::KIND_RELIABLE});
}

void FfiRoom::connectionLost() {
  if (state() == ConnectionState::connected) outage_ = {};
  outage_.isOver = false;
  setState(ConnectionState::reconnecting);
}

void FfiRoom::setState(ConnectionState next) {
  if (state() == next || mirror_->isOver()) return;
  mirror_->connection = next;
  if (next == ConnectionState::reconnecting) {
    sending_->connectionLost();
    return tell(event::Reconnecting{});
  }
  if (outage_.join != Outage::Join::none) sending_->forgetLost();
  receiving_.askAgain();
  sending_->repeatMutes(proxy_->told());
  platform::giveMemoryBack();  // what the lost connection held
  tell(event::Reconnected{});
}

// Once only: the end of the event stream follows a disconnect, and sometimes comes alone.
void FfiRoom::end(DisconnectReason reason) {
  if (mirror_->isOver()) return;
  mirror_->connection = ConnectionState::disconnected;
  const auto self = shared_from_this();
  tell(event::Disconnected{reason});
}

}  // namespace media::ffi
