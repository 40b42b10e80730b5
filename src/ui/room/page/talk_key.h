// Hears the space bar wherever the keyboard is in the window.
#pragma once

#include <QWindow>

#include "providers/room_page/push_to_talk.h"

namespace ui {

class TalkKey : public QObject {
 public:
  using Key = providers::PushToTalk::Key;
  // `press` tells whether it took the key; then nobody else gets it.
  using Press = std::function<bool(Key key, bool belongsElsewhere)>;

  TalkKey(QWindow& window, Press press);

 protected:
  bool eventFilter(QObject* watched, QEvent* event) override;

 private:
  Press press_;
};

}  // namespace ui
