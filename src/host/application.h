// How the program starts the application in `src/app`, and what it gives it.
#pragma once

#include <memory>

#include <QQmlEngine>
#include <QQuickView>
#include <QSize>
#include <QStringList>

#include "host/method_channel.h"
#include "media/track_directory.h"

namespace host {

struct Launch {
  QStringList arguments;  // Without the program's path.
  Messenger& messenger;   // The application's end of the channels.
  QQmlEngine& engine;     // What the window will show is made with it.
  QSize size;             // Of the window to come.
  // What the host's engines see and hear of the application.
  std::shared_ptr<media::TrackDirectory> tracks;
};

// Owns everything that the application made. It ends after the window's content, before the window.
class Application {
 public:
  virtual ~Application() = default;

  // Shows the content, which was made before there was a window.
  virtual void moveInto(QQuickView& window) = 0;

  // Whether it does no more than ask for a newer version.
  virtual bool isOutdated() const = 0;
};

// Makes the content, too; start-up may go on after it has returned.
std::unique_ptr<Application> startApplication(const Launch& launch);

}  // namespace host
