// A meeting full of made-up people, for looking at the stage and for measuring it. No service and
// no media server take part.
#pragma once

#include <QTimer>

#include "fake_service/fake_sender.h"
#include "media/testing/fake_media.h"
#include "providers/room_session/room_notifier.h"

class Crowd {
 public:
  enum class Names { plain, lengthy, arabic };
  struct Options {
    int people = 9;  // with the user himself
    int cameras = 9;
    bool someUpright = false;  // every third camera stands on its side
    Names names = Names::plain;
    QSize camera{640, 360};
    int pace = 4;  // pictures a second
    bool joins = true;
    bool host = true;
  };
  explicit Crowd(Options options);

  kit::Task<> gather();
  void shareScreen(int person);
  void speak(const QList<int>& people);
  void leave(int person);

  static QString identity(int person) { return QStringLiteral("person-%1").arg(person); }

  std::shared_ptr<fake_service::FakeSender> service = std::make_shared<fake_service::FakeSender>();
  std::shared_ptr<media::FakeMediaClient> client = std::make_shared<media::FakeMediaClient>();
  kit::Container container;

 private:
  void join(int person);
  void sendPictures();

  Options options_;
  kit::Subscription open_;
  QMap<QString, std::vector<media::VideoFrame>> films_;  // by publication
  int picture_ = 0;
  QStringList received_;
  QTimer camera_;
};
