// Records the open meeting on this device and tells the service while it does.
#pragma once

#include "data/repositories/meeting_repository.h"
#include "kit/state/notifier.h"
#include "kit/tasks.h"
#include "services/recording/native_recording_backend.h"

namespace providers {

enum class LocalRecordingStatus { idle, starting, recording, paused, stopping };

class LocalRecordingController : public kit::Notifier<LocalRecordingStatus> {
 public:
  // The room screen's picture of the meeting; gives nothing while there is none.
  using SceneSource = std::function<std::optional<services::RecordingSceneInput>()>;
  using SceneWatcher = std::function<void(const services::RecordingScene&)>;
  using ShowText = std::function<void(const QString&)>;

  // Set by the room screen while it is open, empty otherwise.
  SceneSource sceneSource;
  SceneWatcher sceneWatcher;  // sees what is recorded

  // Ends when the recording runs, or when it was stopped before that. Throws what kept it from
  // running. Does nothing during another recording.
  kit::Task<> start(QString meetingId, QString title);
  using End = services::LocalRecordingBackendNative::File::End;
  // Ends when the file is finished; the status is idle at once. How it went is told, however the
  // recording ends, by endedLocalRecordingProvider. Never fails.
  kit::Task<> stop(End end = End::wanted);
  kit::Task<> pause();
  kit::Task<> resume();

  // After the room has come back. Never fails.
  kit::Task<> reportStillRecording();

  // The program may have been ended while it recorded: the service would believe in that recording
  // for ever. Never fails.
  kit::Task<> endForgotten(QString meetingId);

  bool isActive() const {
    return state() == LocalRecordingStatus::recording || state() == LocalRecordingStatus::paused;
  }

  // What the record button does. A press that comes late or twice finds done what it wants. `show`
  // is told what the user should read.
  kit::Task<> change(bool record, QString meetingId, ShowText show);

 protected:
  LocalRecordingStatus build() override;

 private:
  using Backend = std::shared_ptr<services::LocalRecordingBackendNative>;
  using Attempt = kit::Generation::Token;
  // What the service is told.
  struct Announcement {
    QString meetingId;
    QString identity;
    QString displayName;
    data::ChatToken chatToken;
  };

  std::optional<Announcement> announcementFor(const QString& meetingId) const;
  kit::Task<> begin(Attempt attempt, Backend backend, Announcement announcement, QString title);
  kit::Task<> finish(Backend backend, End end);
  kit::Task<> announce(Announcement announcement) const;
  kit::Task<> reportStop(Announcement announced);
  kit::Task<> setPaused(bool paused);
  void setStatus(LocalRecordingStatus next);

  Backend backend_;  // from the start of a recording to its stop
  std::optional<Announcement> announced_;
  kit::Generation attempts_;
  // The host records one meeting at a time, and needs a while to finish a file.
  kit::SerialQueue recordings_;
};

extern const kit::NotifierProvider<LocalRecordingController> localRecordingControllerProvider;

// What to tell the user of a recording that could not begin.
QString localRecordingErrorText(const std::exception_ptr& error);

// The file of the recording that has just ended, without a path when none could be saved. Whoever
// tells the user empties it.
extern const kit::Cell<std::optional<services::LocalRecordingBackendNative::File>>
    endedLocalRecordingProvider;

}  // namespace providers
