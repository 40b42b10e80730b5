// Hears the space bar wherever the keyboard is in the window.
#pragma once

#include <QKeyEvent>
#include <QPointer>
#include <QWindow>

#include "providers/room_page/push_to_talk.h"

namespace ui {

class TalkKey : public QObject {
 public:
  using Talk = providers::PushToTalk;
  // What it takes nobody else gets, but for a short press, which comes to its control late.
  using Press = std::function<Talk::Taken(Talk::Key key, Talk::Use use)>;

  TalkKey(QWindow& window, Press press);

 protected:
  bool eventFilter(QObject* watched, QEvent* event) override;

 private:
  void passOn(QObject& window, const QKeyEvent& key);

  Press press_;
  QPointer<const QObject> pressed_;  // what had the keyboard when the key went down
  bool isPassingOn_ = false;
};

}  // namespace ui
