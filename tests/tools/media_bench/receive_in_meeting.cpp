#include <map>

#include "providers/devices/remote_subscriptions.h"
#include "providers/room_session/room_notifier.h"
#include "receivers.h"
#include "storage/storage_service.h"

namespace media_bench {

namespace {

// Looks at everybody in the room, as its screen does.
class Viewer {
 public:
  explicit Viewer(std::function<void()> picture) : picture_(std::move(picture)) {}

  void join(const QString& meeting) {
    state_ = container_.subscribe(providers::roomNotifierProvider,
                                  [this](const auto*, const auto& room) { look(room); });
    const auto session = container_.holder(providers::roomNotifierProvider);
    session->connect(meeting, QStringLiteral("Receiver"), std::nullopt).detach();
  }

 private:
  void look(const providers::RoomState& room) {
    providers::RemoteSubscriptions::Shown people;
    for (const auto& one : room.participants()) {
      if (one.isLocal) continue;
      people.insert(one.sid, {});
      const auto* const camera = one.publication(media::TrackSource::camera);
      if (camera && camera->track && !eyes_.contains(camera->sid))
        eyes_[camera->sid] = camera->track->pictures().listen([this](auto&) { picture_(); });
    }
    if (people == people_) return;
    people_ = people;
    container_.read(providers::remoteSubscriptionsProvider)->updateVideoSubscriptions(people);
  }

  std::function<void()> picture_;
  providers::RemoteSubscriptions::Shown people_;
  std::map<QString, media::Tap> eyes_;
  kit::Container container_{{kit::overrideWith(services::storageServiceProvider, [](kit::Ref) {
    return services::StorageService::inMemory();
  })}};
  kit::Subscription state_;
};

}  // namespace

void receiveInMeeting(const Place& place, Eyes eyes) {
  static Viewer viewer(std::move(eyes.picture));
  eyes.joining();
  viewer.join(place.meeting);
}

}  // namespace media_bench
