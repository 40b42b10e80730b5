// Somebody in a media room, for tests over the test server.
#pragma once

#include "media/media_client.h"
#include "testing/media_server.h"
#include "testing/testing.h"

namespace media {

// One client in one room, remembering the events.
struct Guest {
  Guest(media_test::MediaServer& server, const QString& identity, const QString& grants = {},
        DeviceSet devices = DeviceSet::synthetic, const QString& way = {})
      : client(createMediaClient(devices)),
        room(testing_kit::await(
            client->connect(way.isEmpty() ? server.url() : way,
                            server.token(QStringLiteral("room"), identity, grants), {}))),
        tap(room->events().listen([this](const RoomEvent& event) { events.push_back(event); })) {}
  ~Guest() { testing_kit::await(room->disconnect()); }

  template <typename E>
  const E* seen() const {
    for (const RoomEvent& event : events)
      if (const E* one = std::get_if<E>(&event)) return one;
    return nullptr;
  }
  template <typename E>
  bool waitFor() const {
    return testing_kit::waitUntil([&] { return seen<E>() != nullptr; });
  }

  std::shared_ptr<LocalTrack> publishCamera(QSize size = {640, 360}) {
    CameraOptions options;
    options.size = size;
    const auto track = testing_kit::await(client->openCamera(options));
    camera = testing_kit::await(room->publish(track, {.source = TrackSource::camera})).sid;
    return track;
  }
  std::shared_ptr<LocalTrack> publishMicrophone(MicrophoneOptions options = {}) {
    const auto track = testing_kit::await(client->openMicrophone(std::move(options)));
    microphone = testing_kit::await(room->publish(track, {.source = TrackSource::microphone})).sid;
    return track;
  }
  // Receives what somebody offers and gives the track.
  std::shared_ptr<Track> receive(const QString& identity, TrackSource source) {
    const auto offered = [&]() -> const Publication* {
      for (const Participant& one : room->remoteParticipants())
        if (one.identity == identity) return one.publication(source);
      return nullptr;
    };
    if (!testing_kit::waitUntil([&] { return offered() != nullptr; })) return nullptr;
    room->setSubscribed(offered()->sid, true);
    testing_kit::waitUntil([&] { return offered() && offered()->track; });
    return offered() ? offered()->track : nullptr;
  }

  std::shared_ptr<MediaClient> client;
  std::shared_ptr<MediaRoom> room;
  std::vector<RoomEvent> events;
  Tap tap;
  QString camera, microphone;
};

}  // namespace media
