#include "media/testing/fake_media.h"

#include <algorithm>

namespace media {

namespace {

QString yesNo(bool value) { return value ? QStringLiteral("true") : QStringLiteral("false"); }

Publication* find(Participant& participant, const QString& sid) {
  const auto found = std::ranges::find(participant.publications, sid, &Publication::sid);
  return found == participant.publications.end() ? nullptr : &*found;
}

}  // namespace

// --- FakeScript ---

void FakeScript::failNext(const QString& call, const QString& reason, MediaProblem problem) {
  steps_[call].push_back({MediaError(reason, problem), {}});
}

kit::Completer<> FakeScript::holdNext(const QString& call) {
  const kit::Completer<> hold;
  steps_[call].push_back({{}, hold});
  return hold;
}

void FakeScript::note(const QString& call, const QString& arguments) {
  calls << (arguments.isEmpty() ? call : call + QLatin1Char(' ') + arguments);
}

kit::Task<> FakeScript::play(QString call, QString arguments) {
  note(call, arguments);
  auto& steps = steps_[call];
  if (steps.empty()) co_return;
  const Step step = steps.front();
  steps.pop_front();
  if (step.hold) co_await *step.hold;
  if (step.failure) throw MediaError(*step.failure);
}

// --- FakeLocalTrack ---

void FakeLocalTrack::setEnabled(bool enabled) {
  script_->note(QStringLiteral("setEnabled"), name_ + QLatin1Char(' ') + yesNo(enabled));
  enabled_ = enabled;
}

kit::Task<> FakeLocalTrack::setMuted(bool muted, bool keepCapturing) {
  co_await script_->play(QStringLiteral("setMuted"), name_ + QLatin1Char(' ') + yesNo(muted));
  muted_ = muted;
  capturing_ = !muted || (keepCapturing && capturing_);
  if (mutedChanged) mutedChanged(muted);
}

void FakeLocalTrack::followRoom(bool muted) {
  muted_ = muted;
  if (muted) capturing_ = false;
}

void FakeLocalTrack::show() {
  if (capturing_ && kind() == TrackKind::video)
    pictures().send(VideoFrame::makeI420({16, 16}, [](auto) {}));
}

kit::Task<> FakeLocalTrack::restart() {
  capturing_ = false;
  co_await script_->play(QStringLiteral("restart"), name_);
  capturing_ = true;
}

void FakeLocalTrack::stop() {
  script_->note(QStringLiteral("stop"), name_);
  capturing_ = false;
}

kit::Task<std::vector<SentStream>> FakeLocalTrack::statistics() {
  co_await script_->play(QStringLiteral("statistics"), name_);
  co_return sent;
}

// --- FakeMediaRoom ---

FakeMediaRoom::FakeMediaRoom(std::shared_ptr<FakeScript> script) : script_(std::move(script)) {
  local_.sid = QStringLiteral("PA_me");
  local_.identity = QStringLiteral("me");
  local_.name = QStringLiteral("Me");
  local_.isLocal = true;
}

Participant& FakeMediaRoom::person(const QString& identity) {
  if (identity == local_.identity) return local_;
  const auto found = std::ranges::find(remotes_, identity, &Participant::identity);
  if (found == remotes_.end()) throw std::logic_error("nobody of this name in the fake room");
  return *found;
}

Publication* FakeMediaRoom::publication(const QString& sid) {
  for (Participant& one : remotes_)
    if (Publication* const found = find(one, sid)) return found;
  return nullptr;
}

void FakeMediaRoom::join(Participant participant) {
  insertByJoining(remotes_, participant);
  events_.send(event::ParticipantConnected{participant.identity});
}

void FakeMediaRoom::leave(const QString& identity, DisconnectReason reason) {
  std::erase_if(remotes_, [&](const Participant& one) { return one.identity == identity; });
  events_.send(event::ParticipantDisconnected{identity, reason});
}

void FakeMediaRoom::offer(const QString& identity, Publication publication) {
  person(identity).publications.push_back(publication);
  events_.send(event::TrackPublished{identity, publication.sid});
}

void FakeMediaRoom::withdraw(const QString& identity, const QString& sid, bool isLost) {
  std::erase_if(person(identity).publications,
                [&](const Publication& one) { return one.sid == sid; });
  if (identity == local_.identity)
    events_.send(event::LocalTrackUnpublished{sid, isLost});
  else
    events_.send(event::TrackUnpublished{identity, sid});
}

void FakeMediaRoom::mute(const QString& identity, const QString& sid, bool muted) {
  Publication* const publication = find(person(identity), sid);
  if (!publication) throw std::logic_error("no such publication in the fake room");
  publication->muted = muted;
  auto* const own = dynamic_cast<FakeLocalTrack*>(publication->track.get());
  if (own && own->isMuted() != muted) own->followRoom(muted);
  if (muted)
    events_.send(event::TrackMuted{identity, sid});
  else
    events_.send(event::TrackUnmuted{identity, sid});
}

void FakeMediaRoom::muteOwn(TrackSource source, bool muted) {
  const Publication* const one = local_.publication(source);
  if (!one) throw std::logic_error("the user sends no such thing in the fake room");
  mute(local_.identity, one->sid, muted);
}

void FakeMediaRoom::refuse(const QString& identity, const QString& sid) {
  Publication* const refused = publication(sid);
  refused->subscribed = false;
  refused->track.reset();
  events_.send(event::TrackSubscriptionFailed{identity, sid, QStringLiteral("refused")});
}

void FakeMediaRoom::speak(const QStringList& identities) {
  local_.isSpeaking = identities.contains(local_.identity);
  for (Participant& one : remotes_) one.isSpeaking = identities.contains(one.identity);
  events_.send(event::ActiveSpeakersChanged{identities});
}

void FakeMediaRoom::permit(Permissions permissions) {
  local_.permissions = std::move(permissions);
  events_.send(event::PermissionsChanged{local_.identity});
  for (const Publication& one : std::vector(local_.publications)) {
    if (local_.permissions.allows(one.source)) continue;
    withdraw(local_.identity, one.sid);
    std::static_pointer_cast<LocalTrack>(one.track)->stop();
  }
}

void FakeMediaRoom::measure(const QString& identity, ConnectionQuality quality) {
  person(identity).quality = quality;
  events_.send(event::ConnectionQualityChanged{identity});
}

void FakeMediaRoom::record(bool active) {
  recording_ = active;
  events_.send(event::RecordingChanged{active});
}

void FakeMediaRoom::send(const QString& identity, const QString& topic, const QByteArray& data) {
  events_.send(event::DataReceived{identity, topic, data, true});
}

void FakeMediaRoom::loseConnection() {
  carriesMedia = false;
  state_ = ConnectionState::reconnecting;
  events_.send(event::Reconnecting{});
}

void FakeMediaRoom::regainConnection() {
  carriesMedia = true;
  state_ = ConnectionState::connected;
  events_.send(event::Reconnected{});
}

void FakeMediaRoom::joinAnew() {
  state_ = ConnectionState::reconnecting;
  events_.send(event::JoinedAnew{});
}

void FakeMediaRoom::confirmReturn() {
  script_->note(QStringLiteral("confirmReturn"), {});
  regainConnection();
}

void FakeMediaRoom::end(DisconnectReason reason) {
  state_ = ConnectionState::disconnected;
  events_.send(event::Disconnected{reason});
}

kit::Task<Publication> FakeMediaRoom::publish(std::shared_ptr<LocalTrack> track,
                                              PublishOptions options) {
  const bool video = track->kind() == TrackKind::video;
  co_await script_->play(QStringLiteral("publish"),
                         video ? QStringLiteral("video") : QStringLiteral("audio"));
  if (!local_.permissions.allows(options.source))
    throw MediaError("publishing is not allowed", MediaProblem::notAllowed);
  Publication publication;
  publication.sid = QStringLiteral("TR_%1").arg(++published_);
  publication.kind = track->kind();
  publication.source = options.source;
  publication.simulcast = options.simulcast;
  publication.muted = track->isMuted();
  publication.track = track;
  local_.publications.push_back(publication);
  if (auto* const fake = dynamic_cast<FakeLocalTrack*>(track.get()))
    fake->mutedChanged = [this, sid = publication.sid](bool muted) {
      if (find(local_, sid)) mute(local_.identity, sid, muted);
    };
  events_.send(event::LocalTrackPublished{publication.sid});
  co_return publication;
}

kit::Task<> FakeMediaRoom::unpublish(QString sid) {
  co_await script_->play(QStringLiteral("unpublish"), sid);
  const Publication* const publication = find(local_, sid);
  if (!publication) co_return;
  std::static_pointer_cast<LocalTrack>(publication->track)->stop();
  withdraw(local_.identity, sid);
}

void FakeMediaRoom::setSubscribed(const QString& sid, bool subscribed) {
  script_->note(QStringLiteral("setSubscribed"), sid + QLatin1Char(' ') + yesNo(subscribed));
  for (Participant& one : remotes_) {
    Publication* const known = find(one, sid);
    if (!known || known->subscribed == subscribed) continue;
    known->subscribed = subscribed;
    kit::postNextTurn([weak = weak_from_this(), identity = one.identity, sid] {
      if (const auto self = weak.lock()) self->settle(identity, sid);
    });
  }
}

void FakeMediaRoom::settle(const QString& identity, const QString& sid) {
  Publication* const known = publication(sid);
  if (!known || known->subscribed == (known->track != nullptr)) return;
  if (!known->subscribed) {
    known->track.reset();
    events_.send(event::TrackUnsubscribed{identity, sid});
  } else if (deliversTracks) {
    known->track = std::make_shared<FakeRemoteTrack>(known->kind);
    events_.send(event::TrackSubscribed{identity, sid});
  }
}

void FakeMediaRoom::setShown(const QString& sid, std::optional<QSize> size) {
  const QString what = !size ? QStringLiteral("nowhere")
                       : size->isEmpty()
                           ? QStringLiteral("large")
                           : QStringLiteral("%1x%2").arg(size->width()).arg(size->height());
  script_->note(QStringLiteral("setShown"), sid + QLatin1Char(' ') + what);
}

kit::Task<> FakeMediaRoom::sendData(QByteArray data, DataOptions options) {
  if (data.size() > 15'000) throw MediaError("the packet is too large");
  QString line = options.topic + QLatin1Char(' ') + QString::fromUtf8(data);
  if (!options.destinations.isEmpty())
    line += QStringLiteral(" to ") + options.destinations.join(QLatin1Char(','));
  co_await script_->play(QStringLiteral("sendData"), line);
}

kit::Task<> FakeMediaRoom::disconnect() {
  co_await script_->play(QStringLiteral("disconnect"));
  state_ = ConnectionState::disconnected;
}

// --- FakeMediaClient ---

FakeMediaClient::FakeMediaClient() : script_(std::make_shared<FakeScript>()) {}

void FakeMediaClient::changeDevices(std::vector<Device> devices) {
  deviceList = std::move(devices);
  deviceChanges_.send(deviceList);
}

kit::Task<std::shared_ptr<MediaRoom>> FakeMediaClient::connect(QString url, QString token,
                                                               ConnectOptions) {
  co_await script_->play(QStringLiteral("connect"), url + QLatin1Char(' ') + token);
  room = std::make_shared<FakeMediaRoom>(script_);
  room->newestToken = token;
  co_return room;
}

kit::Task<std::shared_ptr<LocalTrack>> FakeMediaClient::open(QString call, TrackKind kind,
                                                             QString deviceId) {
  co_await script_->play(call, deviceId);
  const QString name = call.mid(4).toLower();
  const auto track = std::make_shared<FakeLocalTrack>(script_, kind, name, deviceId);
  opened_.push_back(track);
  co_return track;
}

void FakeMediaClient::film() const {
  for (const auto& one : opened_)
    if (const auto track = one.lock(); track && !camerasAreBroken) track->show();
}

int FakeMediaClient::capturing(TrackKind kind) const {
  return static_cast<int>(std::ranges::count_if(opened_, [&](const auto& one) {
    const auto track = one.lock();
    return track && track->kind() == kind && track->isCapturing();
  }));
}

kit::Task<std::shared_ptr<LocalTrack>> FakeMediaClient::openCamera(CameraOptions options) {
  cameraSize = options.size;
  return open(QStringLiteral("openCamera"), TrackKind::video, options.deviceId);
}
kit::Task<std::shared_ptr<LocalTrack>> FakeMediaClient::openMicrophone(MicrophoneOptions options) {
  return open(QStringLiteral("openMicrophone"), TrackKind::audio, options.deviceId);
}
kit::Task<std::shared_ptr<LocalTrack>> FakeMediaClient::openScreen(ScreenOptions options) {
  return open(QStringLiteral("openScreen"), TrackKind::video, options.sourceId);
}

kit::Task<std::vector<ScreenSource>> FakeMediaClient::screenSources(ScreenSource::Kind kind,
                                                                    QSize) {
  co_await script_->play(QStringLiteral("screenSources"));
  auto found = sourceList;
  std::erase_if(found, [&](const ScreenSource& source) { return source.kind != kind; });
  screens_.replace(kind, found);
  co_return found;
}

void FakeMediaClient::unmuteMicrophone(const QString& deviceId) {
  auto devices = deviceList;
  for (Device& device : devices)
    if (device.kind == DeviceKind::audioInput &&
        (deviceId.isEmpty() ? device.isDefault : device.id == deviceId))
      device.muted = false;
  if (devices != deviceList) changeDevices(std::move(devices));
}

kit::Task<> FakeMediaClient::selectAudioOutput(QString deviceId) {
  return script_->play(QStringLiteral("selectAudioOutput"), deviceId);
}

}  // namespace media
