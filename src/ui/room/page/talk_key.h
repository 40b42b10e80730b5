// Hears the space bar wherever the keyboard is in the window.
#pragma once

#include <QKeyEvent>
#include <QPointer>
#include <QWindow>

#include "providers/room_page/push_to_talk.h"

namespace ui {

class TalkKey : public QObject {
 public:
  using Talk = std::function<providers::PushToTalk*()>;  // null outside of a meeting

  TalkKey(QWindow& window, Talk talk);

 protected:
  bool eventFilter(QObject* watched, QEvent* event) override;

 private:
  void passOn(QObject& window, const QKeyEvent& key);

  Talk talk_;
  QPointer<const QObject> pressed_;  // the control that a tap means
  bool isPassingOn_ = false;
};

}  // namespace ui
