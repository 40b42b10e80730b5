// A screen that somebody shares with the meeting.
#pragma once

#include "kit/clock.h"
#include "media/video_item/video_view.h"
#include "providers/room_session/room_state.h"
#include "ui/model/page_model.h"

namespace ui {

class SharedScreen {
  Q_GADGET
  QML_VALUE_TYPE(sharedScreen)
  Q_PROPERTY(QString identity MEMBER identity)
  Q_PROPERTY(QString name MEMBER name)
  Q_PROPERTY(bool isLocal MEMBER isLocal)
  Q_PROPERTY(bool handRaised MEMBER handRaised)
  Q_PROPERTY(bool encrypted MEMBER encrypted)
  Q_PROPERTY(media::VideoSource video MEMBER video)

 public:
  SharedScreen() = default;
  SharedScreen(const media::Participant& sharer, const QSet<QString>& raisedHands);

  QString identity;
  QString name;
  bool isLocal = false;
  bool handRaised = false;
  bool encrypted = false;    // from end to end, so that nobody sees it here
  media::VideoSource video;  // the user does not see his own screen again
  bool operator==(const SharedScreen&) const = default;
};

// Follows the screen of one person for the page that shows nothing else.
class SharedScreenModel : public PageModel {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QString identity MEMBER identity_ FINAL)
  Q_PROPERTY(ui::SharedScreen screen READ screen NOTIFY changed FINAL)
  Q_PROPERTY(bool scaleToFit READ scaleToFit NOTIFY changed FINAL)

 public:
  ~SharedScreenModel() override;

  const SharedScreen& screen() const { return screen_; }
  bool scaleToFit() const { return scaleToFit_; }

 Q_SIGNALS:
  // Told once, when the person stops sharing or the meeting is over.
  void ended();

 protected:
  void start() override;

 private:
  void update(const providers::RoomState& room);
  void logState(const QString& moment) const;

  QString identity_;
  SharedScreen screen_;
  bool scaleToFit_ = true;
  bool hasEnded_ = false;
  std::vector<kit::Timer> looks_;
};

}  // namespace ui
