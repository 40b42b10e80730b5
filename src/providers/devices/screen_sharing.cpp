#include "providers/devices/screen_sharing.h"

#include <array>

#include "config/livekit_config.h"
#include "kit/state/basics.h"
#include "l10n/localization.h"
#include "providers/rights/person_facts.h"
#include "providers/rights/rights.h"
#include "services/media/media_client_provider.h"

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace providers {
namespace {

constexpr auto source = media::TrackSource::screenShare;
constexpr int chosenSourceBitrate = 2'500'000;
// Two who begin within this time of each other have not seen the other's share.
constexpr auto sameMoment = 5s;

kit::Task<> logCodec(std::shared_ptr<kit::Clock> clock, std::weak_ptr<media::LocalTrack> shared) {
  co_await kit::sleep(*clock, 4s);
  const auto track = shared.lock();
  if (!track) co_return;
  const auto streams = co_await track->statistics();
  QStringList codecs;
  for (const auto& stream : streams)
    if (!stream.mimeType.isEmpty() && !codecs.contains(stream.mimeType)) codecs += stream.mimeType;
  kit::logDebug(u"[screenshare] NEGOTIATED="_s +
                (codecs.isEmpty() ? u"unknown (no sender stats yet)"_s : codecs.join(u", ")));
}

}  // namespace

ScreenSharing::ScreenSharing(kit::Ref ref)
    : ref_(std::move(ref)),
      service_(ref_.read(services::liveKitServiceProvider)),
      tracks_(ref_.read(services::localTracksProvider)),
      clock_(ref_.read(kit::clockProvider)) {}

bool ScreenSharing::isScreenShareActive() const { return tracks_->isOn(source); }

kit::Task<> ScreenSharing::setScreenShareEnabled(bool enabled, std::optional<QString> sourceId) {
  const QString what = u"enabled=%1, sourceId=%2"_s.arg(enabled ? u"true"_s : u"false"_s,
                                                        sourceId.value_or(u"null"_s));
  if (std::exchange(busy_, true)) {
    kit::logWarning(u"setScreenShareEnabled ignored: operation already in progress ("_s + what +
                    u')');
    co_return;
  }
  const auto kept = shared_from_this();
  kit::logInfo(u"setScreenShareEnabled called: "_s + what);
  try {
    if (enabled)
      co_await share(std::move(sourceId));
    else
      co_await endShare();
  } catch (const std::exception&) {
    kit::logError(u"setScreenShareEnabled failed: "_s + what + u": "_s + kit::currentErrorText());
    busy_ = false;
    throw;
  }
  busy_ = false;
  keepRules();
}

kit::Task<> ScreenSharing::share(std::optional<QString> sourceId) {
  const auto kept = shared_from_this();
  const auto room = service_->requireRoom();
  const auto config = ref_.read(config::liveKitConfigProvider).roomOptions;
  const double rate = config.screenFramesPerSecond;
  const auto client = ref_.read(services::mediaClientProvider);
  const media::ScreenOptions capture{.sourceId = sourceId.value_or(QString()), .frameRate = rate};
  // One sharp layer: a small window must not be served a picture that nobody can read.
  options_ = {
      .source = source,
      .codec = screenShareCodec(QStringLiteral(SCREENSHARE_CODEC)).value_or(media::VideoCodec::vp8),
      .simulcast = false,
      .maxBitrate = sourceId ? chosenSourceBitrate : config.screenMaxBitrate,
      .maxFrameRate = rate,
      .keepResolution = true};
  const auto known = othersWhoShare();
  const auto checkPresent = [&] {
    if (service_->room() != room) throw media::MediaError("the room was left meanwhile");
  };
  checkLeave(known);
  const auto track = co_await client->openScreen(capture);
  try {
    checkPresent();
    co_await endShare();
    checkPresent();
    checkLeave(known);
    co_await room->publish(track, options_);
    checkPresent();
    shared_ = track;
    known_ = known;
    began_ = clock_->monotonic();
    returned_.reset();
  } catch (...) {
    track->stop();
    throw;
  }
  kit::spawn(logCodec(clock_, track), u"[screenshare] reading the sender's statistics"_s);
}

// Also one that is still coming back after an outage: see shareAgain().
kit::Task<> ScreenSharing::endShare() {
  if (const auto track = std::exchange(returning_, nullptr)) track->stop();
  return tracks_->unpublish(source);
}

void ScreenSharing::endAfterAbsence() {
  if (busy_ || !(returning_ || isScreenShareActive())) return;
  kit::spawn(setScreenShareEnabled(false), u"[screenshare] ending after an absence"_s);
  kit::happened(ref_, screenShareLostProvider);
}

// --- Who may share ---

void ScreenSharing::checkLeave(const QStringList& known) const {
  demand(ref_, Act::shareScreen);
  for (const auto& other : othersWhoShare())
    if (!known.contains(other)) throw SomebodyShares(l10n::texts().room_shareBusy(nameOf(other)));
}

// Of two who begin at the same moment one stays, and both programs must choose the same one. Who
// comes back from an outage gives way to whoever has begun meanwhile.
void ScreenSharing::keepRules() {
  if (busy_ || !ref_.alive() || !isScreenShareActive()) return;
  if (tracks_->track(source) != shared_) return;  // still on its way into the room
  // The room does not hear of a source that goes while its track is being published.
  if (!tracks_->track(source)->isCapturing()) {
    kit::spawn(setScreenShareEnabled(false), u"[screenshare] ending what is gone"_s);
    return kit::happened(ref_, screenSourceLostProvider);
  }
  // The media server's word counts for hosts, too: it sends them to nobody.
  if (!tracks_->isAllowed(source) || !ref_.read(mayProvider(Act::shareScreen)))
    return stopFor(whyNot(Act::shareScreen));
  const auto isRecent = [now = clock_->monotonic()](kit::Duration time) {
    return now - time <= sameMoment;
  };
  const bool wasAway = returned_ && isRecent(*returned_);
  if (!wasAway && !isRecent(began_)) return;
  const QString me = service_->localParticipant()->identity;
  for (const auto& other : othersWhoShare())
    if (!known_.contains(other) && (wasAway || other < me))
      return stopFor(l10n::texts().room_shareBusy(nameOf(other)));
}

void ScreenSharing::stopFor(const QString& reason) {
  kit::logInfo(u"[screenshare] ending: "_s + reason);
  kit::spawn(setScreenShareEnabled(false), u"[screenshare] ending by a rule"_s);
  kit::happened(ref_, screenShareStoppedProvider, reason);
}

// The program never mutes a share: whoever leads the meeting has ended it, as a rule to share
// instead.
void ScreenSharing::muted(const media::event::TrackMuted& track) {
  const auto* own = service_->localParticipant()->publication(source);
  if (busy_ || !ref_.alive() || !own || own->sid != track.sid) return;
  const auto others = othersWhoShare();
  stopFor(others.isEmpty() ? l10n::texts().room_shareEndedByHost()
                           : l10n::texts().room_shareReplaced(nameOf(others.last())));
}

// --- Who shares ---

kit::Task<> ScreenSharing::connected(std::shared_ptr<media::MediaRoom>) {
  followSharers();
  leave_ = ref_.subscribe(mayProvider(Act::shareScreen),
                          [this](const bool*, const bool&) { keepRules(); });
  co_return;
}

QStringList ScreenSharing::othersWhoShare() const {
  auto others = ref_.read(screenShareOrderProvider);
  others.removeAll(service_->localParticipant()->identity);
  return others;
}

QString ScreenSharing::nameOf(const QString& identity) const {
  for (const auto& other : service_->room()->remoteParticipants())
    if (other.identity == identity && !other.name.isEmpty()) return other.name;
  return identity;
}

void ScreenSharing::happened(const media::RoomEvent& event) {
  followSharers();
  if (const auto* track = std::get_if<media::event::TrackMuted>(&event)) muted(*track);
  if (const auto* gone = std::get_if<media::event::LocalTrackUnpublished>(&event))
    shareEnded(gone->isLost);
  if (std::holds_alternative<media::event::Reconnected>(event)) returned_ = clock_->monotonic();
  keepRules();
}

// The room gives up a track whose source is gone; one that it takes away itself still captures.
void ScreenSharing::shareEnded(bool byOutage) {
  if (!shared_ || tracks_->track(source) == shared_) return;
  const auto track = std::exchange(shared_, nullptr);
  if (byOutage && !busy_ && track->isCapturing())
    return kit::spawn(shareAgain(track), u"[screenshare] sharing on after an outage"_s);
  const bool isLost = !busy_ && !track->isCapturing();
  track->stop();
  if (isLost && ref_.alive()) kit::happened(ref_, screenSourceLostProvider);
}

// What was shared before the outage is shared on, or its owner learns that nobody sees it. He may
// end it meanwhile, or share something else.
kit::Task<> ScreenSharing::shareAgain(std::shared_ptr<media::LocalTrack> track) {
  const auto kept = shared_from_this();
  returning_ = track;
  try {
    demand(ref_, Act::shareScreen);
    const auto room = service_->requireRoom();
    const auto publication = co_await room->publish(track, options_);
    if (returning_ != track) co_return co_await room->unpublish(publication.sid);
    shared_ = std::exchange(returning_, nullptr);
  } catch (const std::exception&) {
    kit::logError(u"[screenshare] the share is lost: "_s + kit::currentErrorText());
    track->stop();
    if (returning_ != track) co_return;
    returning_ = nullptr;
    if (ref_.alive()) kit::happened(ref_, screenShareLostProvider);
  }
  keepRules();
}

void ScreenSharing::followSharers() {
  const auto room = service_->room();
  if (!room || !ref_.alive()) return;
  QStringList sharing;
  const auto look = [&](const media::Participant& participant) {
    const auto* screen = participant.publication(source);
    if (screen && !screen->muted) sharing += participant.identity;
  };
  look(room->localParticipant());
  for (const auto& participant : room->remoteParticipants())
    if (!waitsToBeLetIn(participant)) look(participant);
  ref_.set(screenShareOrderProvider, nextShareOrder(ref_.read(screenShareOrderProvider), sharing));
}

void ScreenSharing::ended() {
  leave_.cancel();
  const auto track = shared_ ? shared_ : returning_;
  shared_ = returning_ = nullptr;
  if (track) track->stop();
  if (!ref_.alive()) return;
  ref_.set(screenShareOrderProvider, {});
  if (track) kit::happened(ref_, screenShareLostProvider);
}

QStringList nextShareOrder(const QStringList& present, const QStringList& sharing) {
  QStringList next;
  for (const auto& one : present)
    if (sharing.contains(one)) next += one;
  for (const auto& one : sharing)
    if (!next.contains(one)) next += one;
  return next;
}

std::optional<media::VideoCodec> screenShareCodec(const QString& setting) {
  using enum media::VideoCodec;
  static const std::array<std::pair<QString, media::VideoCodec>, 5> codecs{
      {{u"vp8"_s, vp8}, {u"vp9"_s, vp9}, {u"av1"_s, av1}, {u"h264"_s, h264}, {u"h265"_s, h265}}};
  const QString wanted = setting.trimmed().toLower();
  if (wanted.isEmpty()) return std::nullopt;
  for (const auto& [name, codec] : codecs)
    if (name == wanted) return codec;
  kit::logError(uR"(SCREENSHARE_CODEC="%1" is not one of vp8, vp9, av1, h264, h265)"_s.arg(wanted) +
                u" — ignoring it and publishing the screen share with the room default codec"_s);
  return std::nullopt;
}

const kit::Provider<std::shared_ptr<ScreenSharing>> screenSharingProvider{
    "screenSharing", [](kit::Ref ref) { return std::make_shared<ScreenSharing>(std::move(ref)); }};

}  // namespace providers
