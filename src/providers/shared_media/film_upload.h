// A video file of the user's own, on its way to everybody in the meeting. It goes on while he does
// other things there, and ends when he leaves or no longer leads.
#pragma once

#include "kit/state/notifier.h"

namespace core {
class Transfer;
}

namespace providers {

struct FilmUploadState {
  enum class Step { none, sending, failed, there };
  Step step = Step::none;
  int percent = 0;  // that is sent
  QString text;     // why it has failed, or what is there
  friend bool operator==(const FilmUploadState&, const FilmUploadState&) = default;
};

class FilmUpload : public kit::Notifier<FilmUploadState> {
 public:
  explicit FilmUpload(QString meetingId) : meetingId_(std::move(meetingId)) {}

  // Sends it, in place of another one. It begins for everybody as soon as it is there; while they
  // look at another video, a whiteboard or a screen it waits for begin().
  void play(QString path);
  void sendAgain() { play(path_); }
  // False without a line to the service. A line may have died unnoticed: the film is kept until the
  // service has told of it.
  bool begin();
  void end();

 protected:
  FilmUploadState build() override;

 private:
  kit::Task<> send();
  kit::Task<QString> store(std::shared_ptr<core::Transfer> transfer);
  void offer();
  void cancel();

  const QString meetingId_;
  QString path_;
  QString key_;  // with the service, once it is there
  std::shared_ptr<core::Transfer> transfer_;
};

// By meeting.
extern const kit::Family<kit::NotifierProvider<FilmUpload>, QString> filmUploadProvider;

}  // namespace providers
