#include "services/media/local_tracks.h"

namespace services {

const media::Publication* LocalTracks::publication(Source source) const {
  const auto* const me = service_->localParticipant();
  return me ? me->publication(source) : nullptr;
}

LocalTracks::Track LocalTracks::track(Source source) const {
  const auto* const found = publication(source);
  return found ? std::static_pointer_cast<media::LocalTrack>(found->track) : nullptr;
}

bool LocalTracks::isOn(Source source) const {
  const auto present = track(source);
  return present && !present->isMuted();
}

bool LocalTracks::isAllowed(Source source) const {
  const auto* const me = service_->localParticipant();
  return !me || me->permissions.allows(source);
}

kit::Task<> LocalTracks::unpublish(Source source) const {
  const auto room = service_->room();
  if (const auto* const present = publication(source)) co_await room->unpublish(present->sid);
}

const kit::Provider<std::shared_ptr<LocalTracks>> localTracksProvider{
    "localTracks",
    [](kit::Ref ref) { return std::make_shared<LocalTracks>(ref.read(liveKitServiceProvider)); }};

}  // namespace services
