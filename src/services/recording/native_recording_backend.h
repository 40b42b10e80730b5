// One recording by the host's recorder: prepares the file, starts, and shows the recorder a
// fresh scene many times a second.
#pragma once

#include <functional>

#include <QSet>
#include <QVariantMap>

#include "host/messenger_provider.h"
#include "kit/state/basics.h"
#include "kit/tasks.h"
#include "services/recording/recording_scene.h"

namespace services {

struct LocalRecordingSettings {
  int width = static_cast<int>(recordingWidth);
  int height = static_cast<int>(recordingHeight);
  int fps = 15;
  int videoBitrate = 2'500'000;
  QString meetingId;
};

class LocalRecordingBackendNative
    : public std::enable_shared_from_this<LocalRecordingBackendNative> {
 public:
  using SceneProvider = std::function<RecordingScene()>;

  LocalRecordingBackendNative(const host::Messenger* messenger, std::shared_ptr<kit::Clock> clock)
      : messenger_(messenger), clock_(std::move(clock)) {}

  // These throw when the host refuses. The name comes without its ending; the answer is the path.
  kit::Task<QString> prepare(QString fileName);
  kit::Task<> start(SceneProvider scenes, LocalRecordingSettings settings);
  kit::Task<> pause();
  kit::Task<> resume();
  struct File {
    enum class End { wanted, failed, connectionLost };
    QString path;
    bool isPartial = false;   // a part of the recording is missing in it
    bool isDiskFull = false;  // which is why
    End end = End::wanted;
    friend bool operator==(const File&, const File&) = default;
  };
  kit::Task<File> stop();

  // Called with every scene from the moment on in which the host's recorder has failed, until this
  // recording is stopped.
  std::function<void()> onEndedEarly;

  // Throws the recording away. Never fails.
  kit::Task<> abort();

 private:
  kit::Task<QVariant> call(QString method, QVariantMap arguments = {}) const;
  kit::Task<> push();
  kit::Task<> pushScene(RecordingScene scene);
  kit::Task<QString> labelFor(RecordingTile tile, int width);
  kit::Task<> showTime();
  kit::Task<> upload(QString id, QImage picture) const;
  void end();

  const host::Messenger* messenger_;
  std::shared_ptr<kit::Clock> clock_;
  QString path_;
  SceneProvider scenes_;
  kit::Timer pushes_;
  bool prepared_ = false;
  bool ended_ = false;
  bool pushing_ = false;
  QSet<QString> sentLabels_;
  QString clockId_;
  QString clockText_;
};

// Makes the backend of a new recording; tests put their own in place.
using CreateRecordingBackend = std::function<std::shared_ptr<LocalRecordingBackendNative>()>;
extern const kit::Provider<CreateRecordingBackend> createLocalRecordingBackendProvider;

}  // namespace services
