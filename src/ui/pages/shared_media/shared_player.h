// Keeps a player in step with the meeting. The player of whoever drives the video tells the others
// where it stands; theirs follow.
#pragma once

#include <QtQml/qqmlregistration.h>

#include "core/utils/server_time.h"
#include "providers/shared_media/shared_media_controller.h"
#include "ui/model/page_model.h"

namespace ui {

class SharedPlayer : public PageModel {
  Q_OBJECT
  QML_ANONYMOUS
  Q_PROPERTY(QString meetingId MEMBER meetingId_ REQUIRED)
  Q_PROPERTY(bool muted READ muted WRITE setMuted NOTIFY changed FINAL)
  Q_PROPERTY(bool isController READ isController NOTIFY changed FINAL)
  Q_PROPERTY(bool failed READ failed NOTIFY changed FINAL)

 public:
  // As the video site counts them.
  enum PlayerState { NotStarted = -1, Ended = 0, Playing = 1, Paused = 2 };
  Q_ENUM(PlayerState)

  bool muted() const { return muted_; }
  void setMuted(bool muted);
  bool isController() const { return isController_; }
  bool failed() const { return failed_; }
  int playerState() const { return playerState_; }
  double positionMs() const { return positionMs_; }

 protected:
  explicit SharedPlayer(QString provider) : provider_(std::move(provider)) {}
  void start() override;

  const QString& meetingId() const { return meetingId_; }
  const providers::SharedMediaSession& session() const { return session_; }
  kit::Clock& clock() const { return *clock_; }
  // All devices reckon by the service's time: their own clocks differ.
  std::int64_t nowMs() const { return core::serverNow(*clock_).millis(); }
  std::int64_t expectedMs() const { return session_.expectedPositionMs(nowMs()); }
  // Saying so is not enough: it has also moved on, and may have been stopped since.
  bool hasPlayed() const { return hasBegun_ && positionMs_ > 0; }

  // The controls move it; it may go on from there.
  void moved();
  // What the player says of itself.
  void heard(std::optional<int> state, std::optional<double> positionMs);
  void follow();
  void fail();

  // For the player: another video, and the steps that bring it where it should be.
  virtual void open() = 0;
  virtual void play() = 0;
  virtual void pause() = 0;
  virtual void seek(std::int64_t positionMs) = 0;
  virtual void applyMuted() = 0;
  virtual void sessionChanged() {}

 private:
  void take(const providers::SharedMediaState& state);
  bool isStartedAgain(const providers::SharedMediaState& state) const;
  bool isNewCourse(const providers::SharedMediaSession& next) const;
  bool hasSetOff(std::optional<double> positionMs);
  void restartTimer();
  void goOn();
  void takeTheLead();
  bool goesOnEvenly();
  bool hasJumped();
  void report();

  const QString provider_;
  QString meetingId_;
  std::shared_ptr<kit::Clock> clock_;
  std::shared_ptr<providers::SharedMediaController> media_;
  providers::SharedMediaSession session_;
  kit::Timer timer_;
  bool muted_ = false;
  bool isController_ = false;

  // Of the present video.
  int playerState_ = NotStarted;
  double positionMs_ = 0;
  bool hasBegun_ = false;
  bool isMoving_ = false;          // not only says that it plays
  std::optional<double> heardMs_;  // while it says so, since the last jump
  bool isInStep_ = false;  // has been brought exactly where the meeting is since that last changed
  bool leads_ = false;     // has been where the meeting is, and may tell it where to go
  bool failed_ = false;
  std::int64_t newestMs_ = 0;  // the time of its start, or of the last report from here
  std::optional<kit::Duration> lastReport_;
  kit::Duration lastSeek_{};
  bool isJumping_ = false;     // since the last seek, until it moves again
  kit::Duration jumpTakes_{};  // as long as the last one did

  // Of whoever drives it.
  struct Place {
    double positionMs = 0;
    kit::Duration time{};
  };
  Place heard_;
  Place looked_;          // for the last regular report
  double pace_ = 0;       // since the one before
  double awayMs_ = 0;     // from where the others are, at that time
  bool isMoved_ = false;  // by the controls, and the others do not know it yet
};

}  // namespace ui
