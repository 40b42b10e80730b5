// Somebody with a program of their own: all of it but the screens and the devices, over the network
// and with real media.
#pragma once

#include <atomic>

#include "data/repositories/meeting_repository.h"
#include "providers/account/auth_notifier.h"
#include "providers/devices/remote_subscriptions.h"
#include "providers/joining/join_values.h"
#include "providers/joining/pre_meeting_preferences.h"
#include "providers/room_session/room_notifier.h"
#include "testing/media_server.h"
#include "testing/room_end.h"
#include "testing/standin.h"
#include "testing/testing.h"

namespace room_test {

using namespace providers;
using namespace testing_kit;
using media_test::whyNoMedia;
using namespace Qt::StringLiterals;
using namespace std::chrono_literals;
using Source = media::TrackSource;

struct Person {
  explicit Person(std::vector<kit::Override> own = {}) : container(with(std::move(own))) {}
  ~Person() { await(session->disconnect()); }

  void signIn(const QString& email) {
    await(container.holder(authNotifierProvider)->login(email, u"palvora1"_s));
  }
  // One of the user's own meetings.
  QString meetingNamed(const QString& title) const {
    const auto repository = container.read(data::meetingRepositoryProvider);
    const auto meetings = await(repository->getMeetings());
    const auto found = std::ranges::find(meetings, title, &data::MeetingResponse::title);
    if (found == meetings.end()) throw std::runtime_error("no meeting " + title.toStdString());
    return found->meetingUuid;
  }

  void join(const QString& meeting, const QString& name, bool withDevices = false) {
    container.set(preMeetingPreferencesProvider,
                  {.cameraEnabled = withDevices, .micEnabled = withDevices});
    await(session->connect(meeting, name, std::nullopt));
    ASSERT_TRUE(state().isConnected()) << state().toText().toStdString();
    ASSERT_TRUE(!withDevices || waitUntil([this] {
      return state().isCameraEnabled() && state().isMicrophoneEnabled();
    }));
  }

  RoomState state() const { return container.read(roomNotifierProvider); }
  // Empty while he is not inside.
  QString identity() const {
    const auto* const me = state().localParticipant();
    return me ? me->identity : QString();
  }
  QStringList seen() const {
    QStringList names;
    for (const auto& one : state().participants()) names += one.name;
    return names;
  }
  // Another person as seen from here; null when not there.
  const media::Participant* see(const Person& other) const {
    const auto room = state().room();
    if (!room || !other.state().isLive()) return nullptr;
    const auto& people = room->remoteParticipants();
    const auto found = std::ranges::find(people, other.identity(), &media::Participant::identity);
    return found == people.end() ? nullptr : &*found;
  }
  const media::Publication* offered(const Person& other, Source source) const {
    const auto* const seen = see(other);
    return seen ? seen->publication(source) : nullptr;
  }

  // Whether new pictures or new sound of the other person arrive.
  bool receives(const Person& other, Source source, QSize size = {}) const {
    const auto track = [&]() -> std::shared_ptr<media::Track> {
      if (const auto* const seen = see(other))
        container.read(remoteSubscriptionsProvider)->updateVideoSubscriptions({{seen->sid, {}}});
      const auto* const publication = offered(other, source);
      return publication ? publication->track : nullptr;
    };
    std::atomic<int> pictures = 0, loudSteps = 0;
    std::shared_ptr<media::Track> current;
    media::Tap eyes, ears;
    // Whoever loses the connection once more comes back with another track.
    const auto follow = [&](std::shared_ptr<media::Track> next) {
      if (next == current) return;
      eyes.end();
      ears.end();
      current = std::move(next);
      pictures = loudSteps = 0;
      if (!current) return;
      eyes = current->pictures().listen([&](const media::VideoFrame& picture) {
        if (size.isEmpty() || picture.size() == size) ++pictures;
      });
      ears = current->sound().listen([&](const media::AudioFrame& step) {
        if (std::ranges::any_of(step, [](int16_t sample) { return sample > 2000; })) ++loudSteps;
      });
    };
    return waitUntil([&] {
      follow(track());
      return pictures > 5 || loudSteps > 20;
    });
  }

  kit::Container container;
  kit::Subscription open = container.keep(roomNotifierProvider);
  std::shared_ptr<RoomNotifier> session = container.holder(roomNotifierProvider);

 private:
  // What a test brings of its own holds over these.
  static std::vector<kit::Override> with(std::vector<kit::Override> own) {
    std::vector<kit::Override> all{
        kit::overrideWith(services::storageServiceProvider,
                          [](kit::Ref) { return services::StorageService::inMemory(); }),
        kit::overrideWith(services::mediaClientProvider, [](kit::Ref) {
          return media::createMediaClient(media::DeviceSet::synthetic);
        })};
    all.insert(all.end(), std::make_move_iterator(own.begin()), std::make_move_iterator(own.end()));
    return all;
  }
};

// Two people in one meeting, which the first of them leads; the other one may come without an
// account. Answers with its id.
inline QString meet(Standin& service, Person& host, Person& guest,
                    const QString& account = u"ines@example.com"_s) {
  host.signIn(u"demo@example.com"_s);
  if (!account.isEmpty()) guest.signIn(account);
  const QString meeting = host.meetingNamed(u"Office hours"_s);
  service.post(u"/meetings/"_s + meeting, {{"waitingRoomEnabled", false}});
  guest.container.set(joinValuesProvider(meeting), {.guestName = u"Ben"_s});
  host.join(meeting, u"Ada"_s);
  guest.join(meeting, u"Ben"_s);
  return meeting;
}

}  // namespace room_test
