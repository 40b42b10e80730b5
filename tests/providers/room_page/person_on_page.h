// Somebody who has the page of a meeting open: everything but the drawing, over the network and
// with real media.
#pragma once

#include "providers/room_session/person.h"
#include "room_page_test.h"

namespace room_page_test {

// Remembers every camera and microphone that was ever opened.
class WatchedDevices final : public media::MediaClient {
 public:
  using Track = std::shared_ptr<media::LocalTrack>;
  template <typename T>
  using Task = kit::Task<T>;

  int running() const {
    return static_cast<int>(std::ranges::count_if(opened_, [](const auto& one) {
      const auto track = one.lock();
      return track && track->isCapturing();
    }));
  }

  QString unavailableReason() const override { return client_->unavailableReason(); }
  Task<std::shared_ptr<media::MediaRoom>> connect(QString url, QString token,
                                                  media::ConnectOptions options) override {
    return client_->connect(std::move(url), std::move(token), std::move(options));
  }
  Task<Track> openCamera(media::CameraOptions options) override {
    return note(client_->openCamera(std::move(options)));
  }
  Task<Track> openMicrophone(media::MicrophoneOptions options) override {
    return note(client_->openMicrophone(std::move(options)));
  }
  Task<Track> openScreen(media::ScreenOptions options) override {
    return note(client_->openScreen(std::move(options)));
  }
  std::vector<media::Device> devices() const override { return client_->devices(); }
  media::Feed<std::vector<media::Device>>& deviceChanges() override {
    return client_->deviceChanges();
  }
  void unmuteMicrophone(const QString& id) override { client_->unmuteMicrophone(id); }
  Task<void> selectAudioOutput(QString id) override { return client_->selectAudioOutput(id); }
  Task<std::vector<media::ScreenSource>> screenSources(media::ScreenSource::Kind kind,
                                                       QSize thumbnails) override {
    return client_->screenSources(kind, thumbnails);
  }
  media::Feed<media::ScreenChange>& screenChanges() override { return client_->screenChanges(); }

 private:
  Task<Track> note(Task<Track> opening) {
    const Track track = co_await std::move(opening);
    opened_.push_back(track);
    co_return track;
  }

  std::shared_ptr<media::MediaClient> client_ =
      media::createMediaClient(media::DeviceSet::synthetic);
  std::vector<std::weak_ptr<media::LocalTrack>> opened_;
};

struct PersonOnPage : room_test::Person {
  explicit PersonOnPage(
      std::shared_ptr<WatchedDevices> watched = std::make_shared<WatchedDevices>())
      : Person({kit::overrideWith(services::makeAudioPlayerProvider,
                                  [](kit::Ref) {
                                    return services::MakeAudioPlayer(
                                        [] { return std::make_shared<Silence>(); });
                                  }),
                kit::overrideWith(services::mediaClientProvider,
                                  [watched](kit::Ref) -> std::shared_ptr<media::MediaClient> {
                                    return watched;
                                  })}),
        devices(std::move(watched)) {}

  void open(const QString& meeting) {
    container.set(preMeetingPreferencesProvider, {.cameraEnabled = true, .micEnabled = true});
    screen.sure = true;
    container.read(appRouterProvider)->go(u"/room/"_s + meeting);
    page.emplace(container, screen, meeting);
  }
  void close() { page.reset(); }

  std::shared_ptr<WatchedDevices> devices;
  Screen screen;
  std::optional<RoomPage> page;
};

}  // namespace room_page_test
