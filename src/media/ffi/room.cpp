#include "media/ffi/room.h"

#include <algorithm>
#include <array>

#include <QHostInfo>
#include <QTimer>
#include <QUrl>

#include "kit/log.h"
#include "media/capture/audio_output.h"
#include "media/ffi/convert.h"
#include "platform/memory.h"
#include "platform/web_proxy.h"

namespace media::ffi {

namespace {

using namespace std::chrono_literals;
constexpr auto afterUnsubscribing = 500ms;
// A track that has not come by then does not come.
constexpr auto subscribingTakes = 4s;
// So long it can take until a dead connection is noticed.
constexpr auto maybeLost = 30s;
// A goodbye takes a moment; so often a dead line is ended that holds it up.
constexpr auto goodbyeTakes = 800ms;
constexpr int goodbyeTries = 3;

Publication* find(Participant& participant, const QString& sid) {
  const auto found = std::ranges::find(participant.publications, sid, &Publication::sid);
  return found == participant.publications.end() ? nullptr : &*found;
}

template <typename Answer>
void check(const Answer& answer) {
  if (answer.has_error()) throw MediaError(answer.error());
}

// The server has answered, and it is not the token that it dislikes.
bool refusesSingleConnection(const std::string& error) {
  const auto says = [&](const char* text) { return error.find(text) != std::string::npos; };
  return std::ranges::any_of(std::array{"client error", "server error", "handshake error"}, says) &&
         !says("401");
}

}  // namespace

// --- Connecting and leaving ---

kit::Task<std::shared_ptr<MediaRoom>> FfiRoom::connect(QString url, QString token,
                                                       ConnectOptions options,
                                                       std::shared_ptr<AudioOutput> output) {
  pb::FfiRequest request;
  auto* const connect = request.mutable_connect();
  connect->set_url(url.toStdString());
  connect->set_token(token.toStdString());
  *connect->mutable_options() = roomOptionsTo(options);
  const QUrl server(url);
  platform::nameWebProxyFor(server);
  const platform::PromptConnecting promptly(server.host());
  Event answer = co_await Library::instance().call(request);
  // Where a server says "not found" the library turns to two connections by itself.
  if (refusesSingleConnection(answer->connect().error())) {
    connect->mutable_options()->set_single_peer_connection(false);
    answer = co_await Library::instance().call(std::move(request));
  }
  check(answer->connect());
  const auto room = std::make_shared<FfiRoom>(answer->connect().result(), options.asksToReturn,
                                              std::move(output));
  room->start();
  room->findServer(server);
  co_return room;
}

FfiRoom::FfiRoom(const pb::ConnectCallback::Result& result, bool asksToReturn,
                 std::shared_ptr<AudioOutput> output)
    : room_(result.room().handle()),
      localHandle_(result.local_participant().handle()),
      output_(std::move(output)),
      recording_(result.room().info().active_recording()),
      asksToReturn_(asksToReturn),
      local_(participantOf(result.local_participant().info())) {
  local_.isLocal = true;
  listening_.setInterval(250ms);
  QObject::connect(&listening_, &QTimer::timeout, &listening_, [this] { followVoices(); });
  for (const auto& present : result.participants()) {
    auto& added = addRemote(present.participant().info(), Handle(present.participant().handle()));
    for (const auto& publication : present.publications()) addPublication(added, publication);
  }
}

FfiRoom::~FfiRoom() { close(); }

void FfiRoom::findServer(const QUrl& url) {
  serverName_ = url.host();
  serverPort_ = static_cast<quint16>(url.port(url.scheme() == u"wss" ? 443 : 80));
  QHostInfo::lookupHost(url.host(), &listening_,
                        [this](const QHostInfo& found) { serverAddresses_ = found.addresses(); });
}

// The library holds its events back until it is told that somebody listens.
void FfiRoom::start() {
  Library& library = Library::instance();
  library.onRoom(room_.id(), [weak = weak_from_this()](const pb::RoomEvent& event) {
    if (const auto self = weak.lock()) self->handle(event);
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
  if (state_ != ConnectionState::disconnected) {
    state_ = ConnectionState::disconnected;
    pb::FfiRequest request;
    request.mutable_disconnect()->set_room_handle(room_.id());
    try {
      library.request(request);
    } catch (const MediaError& error) {
      kit::logDebug(QStringLiteral("leaving a media room: ") + QString::fromUtf8(error.what()));
    }
  }
  connecting_.reset();
  held_.clear();
  listening_.stop();
  speaking_.clear();
  for (Participant& remote : remotes_)
    for (Publication& publication : remote.publications) publication.track.reset();
  remoteHandles_.clear();
  localHandle_ = Handle();
  room_ = Handle();
  platform::giveMemoryBack();
}

kit::Task<> FfiRoom::disconnect() {
  const auto self = shared_from_this();
  if (!room_ || state_ == ConnectionState::disconnected) {
    close();
    co_return;
  }
  state_ = ConnectionState::disconnected;
  Library::instance().onRoom(room_.id(), nullptr);
  pb::FfiRequest request;
  request.mutable_disconnect()->set_room_handle(room_.id());
  request.mutable_disconnect()->set_reason(pb::CLIENT_INITIATED);
  // On a line that is dead without saying so the library would wait for its end, and then first
  // take the connection up again, beside whatever has been joined meanwhile.
  QTimer patience;
  QObject::connect(&patience, &QTimer::timeout, &patience, [&, tries = goodbyeTries]() mutable {
    platform::endConnectionsTo(serverAddresses_, serverPort_);
    if (--tries == 0) patience.stop();
  });
  patience.start(goodbyeTakes);
  co_await Library::instance().call(std::move(request));
  close();
}

// Called a simulation by the library, but done as well as after a real loss.
void FfiRoom::reconnect() {
  if (state_ == ConnectionState::disconnected) return;
  pb::FfiRequest request;
  request.mutable_simulate_scenario()->set_room_handle(room_.id());
  request.mutable_simulate_scenario()->set_scenario(pb::SIMULATE_FULL_RECONNECT);
  Library::instance().request(request);
  // It first says goodbye, and on a dead line would wait for the answer for ever.
  platform::endConnectionsTo(serverAddresses_, serverPort_);
}

// The server answers on the way of sound and pictures also while everybody is silent.
kit::Task<quint64> FfiRoom::signsOfLife() {
  if (!room_) co_return 0;
  pb::FfiRequest request;
  request.mutable_get_session_stats()->set_room_handle(room_.id());
  const Event answer = co_await Library::instance().call(std::move(request));
  quint64 answers = 0;
  const auto& all = answer->get_session_stats().result();
  for (const auto* const side : {&all.publisher_stats(), &all.subscriber_stats()})
    for (const auto& entry : *side)
      answers += entry.candidate_pair().candidate_pair().responses_received();
  co_return answers;
}

// --- After a new join that nobody asked for ---

// The library has joined anew with the token that it still had. Its tracks are in the room already,
// but so far nobody there receives them.
void FfiRoom::joinedAnew() {
  local_.quality = ConnectionQuality::unknown;  // What was said of the lost connection.
  if (std::exchange(knowsOfJoin_, true)) return;
  if (asksToReturn_) {
    isHeldBack_ = true;
    holdBack(true);
    setState(ConnectionState::reconnecting);
    hasJoinedAnew_ = true;
    return tell(event::JoinedAnew{});
  }
  hasJoinedAnew_ = true;
  if (state_ == ConnectionState::connected) forgetLost();
}

void FfiRoom::holdBack(bool held) {
  for (const Publication& one : local_.publications)
    std::static_pointer_cast<FfiLocalTrack>(one.track)->holdBack(held);
}

void FfiRoom::confirmReturn() {
  if (!std::exchange(isHeldBack_, false)) return;
  holdBack(false);
  if (isBack_) setState(ConnectionState::connected);
}

// --- What the local user does ---

kit::Task<Publication> FfiRoom::publish(std::shared_ptr<LocalTrack> track, PublishOptions options) {
  const auto self = shared_from_this();
  const auto local = std::dynamic_pointer_cast<FfiLocalTrack>(track);
  if (!local) throw MediaError("this track cannot be published");
  if (state_ == ConnectionState::disconnected) throw MediaError("the media room is closed");
  // The server would only let the request run out of time.
  if (!local_.permissions.allows(options.source))
    throw MediaError("publishing is not allowed", MediaProblem::notAllowed);
  pb::FfiRequest request;
  auto* const publish = request.mutable_publish_track();
  publish->set_local_participant_handle(localHandle_.id());
  publish->set_track_handle(local->trackHandle());
  *publish->mutable_options() = publishOptionsTo(options, track->kind());
  const int withdrawals = withdrawals_[options.source];
  const Event answer = co_await Library::instance().call(std::move(request));
  check(answer->publish_track());

  Publication publication = publicationOf(answer->publish_track().publication().info());
  publication.track = track;
  publication.muted = track->isMuted();
  const QString sid = publication.sid;
  Held& held = held_[sid];
  held.publication = Handle(answer->publish_track().publication().handle());
  held.tap = local->ended().listen([weak = weak_from_this(), track = std::weak_ptr(track)](bool) {
    const auto self = weak.lock();
    if (!self) return;
    for (const Publication& one : self->local_.publications)
      if (one.track == track.lock())
        return kit::spawn(self->unpublish(one.sid), QStringLiteral("[media] unpublishing"));
  });
  held.muteChoices = local->muteChoices().listen(
      [weak = weak_from_this(), track = std::weak_ptr(track)](bool muted) {
        if (const auto self = weak.lock()) self->chooseMute(track.lock(), muted);
      });
  held.muteChanges = local->muteSignal().changes().listen(
      [weak = weak_from_this(), track = std::weak_ptr(track)](bool) {
        if (const auto self = weak.lock()) self->expectMuteEvent(track.lock());
      });
  local->holdBack(isHeldBack_);
  local_.publications.push_back(publication);
  tell(event::LocalTrackPublished{sid});
  if (withdrawals == withdrawals_[options.source]) co_return publication;
  // The server has taken it away already.
  co_await unpublish(sid);
  throw MediaError("publishing was forbidden meanwhile", MediaProblem::notAllowed);
}

kit::Task<> FfiRoom::unpublish(QString sid) {
  const auto self = shared_from_this();
  const Publication* const publication = find(local_, sid);
  if (!publication) co_return;
  // Whoever wants to send while the library still takes it down publishes anew.
  const auto track = std::static_pointer_cast<LocalTrack>(publication->track);
  forgetLocal(sid);
  track->stop();
  if (state_ == ConnectionState::disconnected) co_return;
  pb::FfiRequest request;
  auto* const unpublish = request.mutable_unpublish_track();
  unpublish->set_local_participant_handle(localHandle_.id());
  unpublish->set_track_sid(sid.toStdString());
  unpublish->set_stop_on_unpublish(true);
  const Event answer = co_await Library::instance().call(std::move(request));
  check(answer->unpublish_track());
}

// The server takes away what somebody may no longer send, and the library goes on as if it did not:
// turned on again later, such a track would reach nobody.
void FfiRoom::endForbidden() {
  for (const auto source : {TrackSource::camera, TrackSource::microphone, TrackSource::screenShare,
                            TrackSource::screenShareAudio, TrackSource::unknown}) {
    if (local_.permissions.allows(source)) continue;
    ++withdrawals_[source];
    for (const Publication& one : std::vector(local_.publications))
      if (one.source == source)
        kit::spawn(unpublish(one.sid), QStringLiteral("[media] ending what is forbidden"));
  }
}

void FfiRoom::forgetLocal(const QString& sid, bool isLost) {
  if (!std::erase_if(local_.publications, [&](const Publication& one) { return one.sid == sid; }))
    return;
  held_.erase(sid);
  tell(event::LocalTrackUnpublished{sid, isLost});
}

// What the library could not publish again it only mentions in its log.
void FfiRoom::forgetLost() {
  if (!std::exchange(hasJoinedAnew_, false)) return;
  QStringList lost;
  for (const Publication& one : local_.publications)
    if (held_[one.sid].outdated) lost << one.sid;
  for (const QString& sid : lost) forgetLocal(sid, true);
}

void FfiRoom::setSubscribed(const QString& sid, bool subscribed) {
  Publication* const publication = remotePublication(sid);
  if (!publication || publication->subscribed == subscribed) return;
  publication->subscribed = subscribed;
  settle(*publication);
}

// The newest wish is asked for once the library has done with the former one.
void FfiRoom::settle(const Publication& publication) {
  const Held& held = held_[publication.sid];
  const bool isAwaited =
      held.subscriptionPending &&
      std::chrono::steady_clock::now() - held.subscriptionChanged < subscribingTakes;
  if (!isAwaited && held.subscriptionAsked != publication.subscribed) askFor(publication);
}

void FfiRoom::askFor(const Publication& publication) {
  Held& held = held_[publication.sid];
  held.subscriptionAsked = publication.subscribed;
  held.subscriptionPending = true;
  held.subscriptionChanged = std::chrono::steady_clock::now();
  // The library tells the end of a track only where there was one.
  if (!publication.subscribed && !publication.track) settleLater(publication.sid);
  pb::FfiRequest request;
  request.mutable_set_subscribed()->set_publication_handle(held.publication.id());
  request.mutable_set_subscribed()->set_subscribe(publication.subscribed);
  Library::instance().request(request);
}

void FfiRoom::setVideoQuality(const QString& sid, VideoQuality quality) {
  if (!remotePublication(sid)) return;
  pb::FfiRequest request;
  auto* const choice = request.mutable_set_remote_track_publication_quality();
  choice->set_track_publication_handle(held_[sid].publication.id());
  choice->set_quality(static_cast<pb::VideoQuality>(quality));
  Library::instance().request(request);
}

void FfiRoom::setShownSize(const QString& sid, QSize size) {
  if (size.isEmpty()) return setVideoQuality(sid, VideoQuality::high);
  if (!remotePublication(sid)) return;
  pb::FfiRequest request;
  auto* const choice = request.mutable_update_remote_track_publication_dimension();
  choice->set_track_publication_handle(held_[sid].publication.id());
  choice->set_width(size.width());
  choice->set_height(size.height());
  Library::instance().request(request);
}

void FfiRoom::setPaused(const QString& sid, bool paused) {
  if (!remotePublication(sid)) return;
  pb::FfiRequest request;
  auto* const choice = request.mutable_enable_remote_track_publication();
  choice->set_track_publication_handle(held_[sid].publication.id());
  choice->set_enabled(!paused);
  Library::instance().request(request);
}

kit::Task<> FfiRoom::sendData(QByteArray data, DataOptions options) {
  const auto self = shared_from_this();
  if (state_ == ConnectionState::disconnected) throw MediaError("the media room is closed");
  pb::FfiRequest request;
  auto* const packet = request.mutable_publish_data();
  packet->set_local_participant_handle(localHandle_.id());
  packet->set_data_ptr(reinterpret_cast<uint64_t>(data.constData()));
  packet->set_data_len(data.size());
  packet->set_reliable(options.reliable);
  packet->set_topic(options.topic.toStdString());
  for (const QString& identity : options.destinations)
    packet->add_destination_identities(identity.toStdString());
  const Event answer = co_await Library::instance().call(std::move(request));
  check(answer->publish_data());
}

// --- What happens in the room ---

void FfiRoom::handle(const pb::RoomEvent& event) {
  using Kind = pb::RoomEvent;
  switch (event.message_case()) {
    case Kind::kActiveSpeakersChanged:
      return setSpeakers(event.active_speakers_changed());
    case Kind::kRoomUpdated:
      return setRecording(event.room_updated().active_recording());
    case Kind::kDataPacketReceived:
      return receiveData(event.data_packet_received());
    case Kind::kReconnecting:
      isBack_ = knowsOfJoin_ = false;
      return setState(ConnectionState::reconnecting);
    case Kind::kReconnected:
      isBack_ = true;
      if (!isHeldBack_) setState(ConnectionState::connected);
      return;
    case Kind::kDisconnected:
      return end(static_cast<DisconnectReason>(event.disconnected().reason()));
    case Kind::kEos:
      return end(DisconnectReason::unknown);
    default:
      handlePeople(event);
      handleTracks(event);
  }
}

// Takes over what is new about somebody, and tells it.
template <typename E, typename Change, typename Apply>
void FfiRoom::renew(const Change& change, Apply apply) {
  const QString identity = text(change.participant_identity());
  if (Participant* const one = participant(identity)) apply(*one, change);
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
      return removeRemote(event.participant_disconnected());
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
          });
    default:
      return;
  }
}

void FfiRoom::changePermissions(const pb::ParticipantPermissionChanged& event) {
  renew<event::PermissionsChanged>(event, [](Participant& one, const auto& change) {
    if (change.has_permission()) one.permissions = permissionsOf(change.permission());
  });
  if (text(event.participant_identity()) == local_.identity) endForbidden();
}

void FfiRoom::handleTracks(const pb::RoomEvent& event) {
  using Kind = pb::RoomEvent;
  switch (event.message_case()) {
    case Kind::kTrackPublished: {
      const auto& change = event.track_published();
      Participant* const one = participant(text(change.participant_identity()));
      if (!one) return;
      addPublication(*one, change.publication());
      return tell(event::TrackPublished{one->identity, text(change.publication().info().sid())});
    }
    case Kind::kTrackUnpublished:
      return removePublication(event.track_unpublished().participant_identity(),
                               event.track_unpublished().publication_sid());
    case Kind::kTrackSubscribed:
      return attachTrack(event.track_subscribed());
    case Kind::kTrackUnsubscribed:
      return detachTrack(event.track_unsubscribed());
    case Kind::kTrackSubscriptionFailed:
      return giveUpTrack(event.track_subscription_failed());
    case Kind::kTrackMuted:
      return followMute(event.track_muted().participant_identity(), event.track_muted().track_sid(),
                        true);
    case Kind::kTrackUnmuted:
      return followMute(event.track_unmuted().participant_identity(),
                        event.track_unmuted().track_sid(), false);
    case Kind::kLocalTrackUnpublished:
      return forgetLocal(text(event.local_track_unpublished().publication_sid()));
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
  std::erase_if(remotes_, [&](const Participant& one) { return one.identity == added.identity; });
  remoteHandles_[added.identity] = std::move(handle);
  return insertByJoining(remotes_, std::move(added));
}

void FfiRoom::removeRemote(const pb::ParticipantDisconnected& event) {
  const QString identity = text(event.participant_identity());
  const auto gone = std::ranges::find(remotes_, identity, &Participant::identity);
  if (gone == remotes_.end()) return;
  for (const Publication& publication : gone->publications) held_.erase(publication.sid);
  remotes_.erase(gone);
  remoteHandles_.erase(identity);
  tell(event::ParticipantDisconnected{identity,
                                      static_cast<DisconnectReason>(event.disconnect_reason())});
}

// A repeated description: the events tell the changes, but a new sid after a reconnect comes only
// so.
void FfiRoom::updateInfo(const pb::ParticipantInfo& info) {
  Participant* const one = participant(text(info.identity()));
  if (!one || one->sid == text(info.sid())) return;
  const QString former = std::exchange(one->sid, text(info.sid()));
  const bool isLocal = one->isLocal;
  tell(event::ParticipantSidChanged{one->identity, former});
  if (isLocal) joinedAnew();
}

void FfiRoom::addPublication(Participant& participant,
                             const pb::OwnedTrackPublication& publication) {
  Publication added = publicationOf(publication.info());
  std::erase_if(participant.publications,
                [&](const Publication& one) { return one.sid == added.sid; });
  held_[added.sid] = Held{Handle(publication.handle()), {}};
  participant.publications.push_back(std::move(added));
}

void FfiRoom::removePublication(const std::string& identity, const std::string& trackSid) {
  const QString sid = text(trackSid);
  Participant* const one = participant(text(identity));
  if (!one ||
      !std::erase_if(one->publications, [&](const Publication& each) { return each.sid == sid; }))
    return;
  held_.erase(sid);
  tell(event::TrackUnpublished{text(identity), sid});
}

void FfiRoom::attachTrack(const pb::TrackSubscribed& event) {
  const QString sid = text(event.track().info().sid());
  Publication* const publication = remotePublication(sid);
  const auto track = std::make_shared<FfiRemoteTrack>(
      event.track(), publication ? publication->source : TrackSource::unknown);
  if (!publication) return;
  held_[sid].subscriptionPending = false;
  if (!publication->subscribed) return settle(*publication);
  publication->track = track;
  if (track->kind() == TrackKind::audio && output_) held_[sid].tap = output_->play(track->sound());
  tell(event::TrackSubscribed{text(event.participant_identity()), sid});
}

void FfiRoom::giveUpTrack(const pb::TrackSubscriptionFailed& event) {
  const QString sid = text(event.track_sid());
  if (Publication* const publication = remotePublication(sid)) {
    publication->subscribed = false;
    held_[sid].subscriptionAsked = held_[sid].subscriptionPending = false;
  }
  tell(
      event::TrackSubscriptionFailed{text(event.participant_identity()), sid, text(event.error())});
}

void FfiRoom::detachTrack(const pb::TrackUnsubscribed& event) {
  const QString sid = text(event.track_sid());
  if (Publication* const publication = remotePublication(sid)) {
    Held& held = held_[sid];
    held.tap.end();
    publication->track.reset();
    // Wanted again meanwhile, unless the server has ended it by itself.
    if (held.subscriptionAsked) publication->subscribed = false;
    held.subscriptionAsked = false;
    settleLater(sid);
  }
  tell(event::TrackUnsubscribed{text(event.participant_identity()), sid});
}

// The server is still taking the track down: coming back at once it would go down with it.
void FfiRoom::settleLater(const QString& sid) {
  held_[sid].subscriptionPending = true;
  held_[sid].subscriptionChanged = std::chrono::steady_clock::now();
  QTimer::singleShot(afterUnsubscribing, &Library::instance(), [weak = weak_from_this(), sid] {
    if (const auto self = weak.lock()) self->unsubscribed(sid);
  });
}

void FfiRoom::unsubscribed(const QString& sid) {
  const Publication* const publication = remotePublication(sid);
  if (!publication || held_[sid].subscriptionAsked) return;
  held_[sid].subscriptionPending = false;
  settle(*publication);
}

void FfiRoom::followMute(const std::string& identity, const std::string& trackSid, bool muted) {
  Participant* const one = participant(text(identity));
  Publication* const publication = one ? find(*one, text(trackSid)) : nullptr;
  if (!publication) return;
  if (one->isLocal) {
    // Late echoes of the user's own quick choices must not undo the last of them.
    int& unconfirmed = held_[publication->sid].unconfirmedMutes;
    if (unconfirmed > 0) {
      --unconfirmed;
      return;
    }
    std::static_pointer_cast<FfiLocalTrack>(publication->track)->followServerMute(muted);
  }
  setMuted(*one, *publication, muted);
}

void FfiRoom::chooseMute(const std::shared_ptr<LocalTrack>& track, bool muted) {
  const auto publication = std::ranges::find(local_.publications, track, &Publication::track);
  if (publication == local_.publications.end()) return;
  held_[publication->sid].muteChosen = std::chrono::steady_clock::now();
  setMuted(local_, *publication, muted);
}

void FfiRoom::expectMuteEvent(const std::shared_ptr<LocalTrack>& track) {
  const auto publication = std::ranges::find(local_.publications, track, &Publication::track);
  if (publication != local_.publications.end()) ++held_[publication->sid].unconfirmedMutes;
}

void FfiRoom::setMuted(const Participant& participant, Publication& publication, bool muted) {
  publication.muted = muted;
  if (muted) followVoices();
  if (muted)
    tell(event::TrackMuted{participant.identity, publication.sid});
  else
    tell(event::TrackUnmuted{participant.identity, publication.sid});
}

void FfiRoom::setSpeakers(const pb::ActiveSpeakersChanged& event) {
  for (const auto& identity : event.participant_identities()) {
    const Participant* const one = participant(text(identity));
    const Publication* const voice = one ? one->voice() : nullptr;
    if (voice && voice->track)
      speaking_.try_emplace(one->identity, voice->track->sound()).first->second.renew();
  }
  followVoices();
}

// The server tells what has changed, and the library only who has begun to speak: who has stopped
// is heard here.
void FfiRoom::followVoices() {
  std::erase_if(speaking_, [this](const auto& one) {
    const Participant* const speaker = participant(one.first);
    const Publication* const voice = speaker ? speaker->voice() : nullptr;
    return !voice || voice->muted || one.second.isQuiet();
  });
  if (speaking_.empty())
    listening_.stop();
  else if (!listening_.isActive())
    listening_.start();
  bool hasChanged = false;
  QStringList identities;
  const auto mark = [&](Participant& one) {
    const bool speaks = speaking_.contains(one.identity);
    hasChanged = std::exchange(one.isSpeaking, speaks) != speaks || hasChanged;
    if (speaks) identities << one.identity;
  };
  mark(local_);
  for (Participant& one : remotes_) mark(one);
  if (hasChanged) tell(event::ActiveSpeakersChanged{identities});
}

void FfiRoom::setRecording(bool active) {
  if (active == recording_) return;
  recording_ = active;
  tell(event::RecordingChanged{active});
}

// A full reconnect publishes the same track under a new sid.
void FfiRoom::renewLocal(const pb::LocalTrackRepublished& event) {
  const QString former = text(event.previous_sid());
  const QString sid = text(event.info().sid());
  Publication* const publication = find(local_, former);
  if (!publication) return;
  publication->sid = sid;
  if (auto held = held_.extract(former)) {
    held.key() = sid;
    held.mapped().outdated = false;
    held_.insert(std::move(held));
  }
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

void FfiRoom::setState(ConnectionState state) {
  if (state_ == state || state_ == ConnectionState::disconnected) return;
  state_ = state;
  connecting_.reset();
  if (state == ConnectionState::reconnecting) {
    connecting_.emplace(serverName_);
    hasJoinedAnew_ = false;
    for (const Publication& one : local_.publications) held_[one.sid].outdated = true;
    return tell(event::Reconnecting{});
  }
  forgetLost();
  // What was asked for on a connection that was just being made has been lost.
  for (const Participant& one : remotes_)
    for (const Publication& publication : one.publications)
      if (publication.subscribed && !publication.track) askFor(publication);
  repeatMutes();
  platform::giveMemoryBack();  // what the lost connection held
  tell(event::Reconnected{});
}

// The server may not have heard the last choices. The library tells changes only: to repeat one it
// has to tell the opposite first, and nobody may read for a moment that a muted person is heard. So
// what is muted leaves the room, and comes back when it is turned on.
void FfiRoom::repeatMutes() {
  for (const Publication& one : std::vector(local_.publications)) {
    const auto chosen = held_[one.sid].muteChosen;
    if (!chosen || std::chrono::steady_clock::now() - *chosen > maybeLost) continue;
    if (one.muted)
      kit::spawn(unpublish(one.sid), QStringLiteral("[media] withdrawing what is muted"));
    else
      std::static_pointer_cast<FfiLocalTrack>(one.track)->muteSignal().tellAgain();
  }
}

// Once only: the end of the event stream follows a disconnect, and sometimes comes alone.
void FfiRoom::end(DisconnectReason reason) {
  if (state_ == ConnectionState::disconnected) return;
  state_ = ConnectionState::disconnected;
  const auto self = shared_from_this();
  tell(event::Disconnected{reason});
}

Participant* FfiRoom::participant(const QString& identity) {
  if (identity == local_.identity) return &local_;
  const auto found = std::ranges::find(remotes_, identity, &Participant::identity);
  return found == remotes_.end() ? nullptr : &*found;
}

Publication* FfiRoom::remotePublication(const QString& sid) {
  if (!room_) return nullptr;
  for (Participant& one : remotes_)
    if (Publication* const publication = find(one, sid)) return publication;
  return nullptr;
}

}  // namespace media::ffi
