#include "media/media_client.h"
#include "receivers.h"

namespace media_bench {

using namespace media;

namespace {

void subscribeAll(MediaRoom& room) {
  for (const Participant& participant : room.remoteParticipants())
    for (const Publication& publication : participant.publications)
      if (publication.kind == TrackKind::video) room.setSubscribed(publication.sid, true);
}

kit::Task<> receive(QString url, QString token, std::function<void()> picture) {
  static const auto client = createMediaClient();
  static const auto room = co_await client->connect(url, token, {});
  static std::vector<Tap> taps;
  taps.push_back(room->events().listen([picture](const RoomEvent& event) {
    const auto* const subscribed = std::get_if<event::TrackSubscribed>(&event);
    if (!subscribed) return;
    for (const Participant& participant : room->remoteParticipants())
      if (const Publication* const publication = participant.publicationWithSid(subscribed->sid))
        taps.push_back(
            publication->track->pictures().listen([picture](const VideoFrame&) { picture(); }));
  }));
  subscribeAll(*room);
}

}  // namespace

void receiveWithClient(const Place& place, Eyes eyes) {
  eyes.joining();
  receive(place.server, place.token, std::move(eyes.picture)).detach();
}

}  // namespace media_bench
