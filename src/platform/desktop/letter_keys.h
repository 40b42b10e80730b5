// With Ctrl, a key whose letter is not Latin means the one at its place on a Latin keyboard: people
// who have set up no other layout than Russian or Arabic copy and paste like all others.
#pragma once

#include <QObject>

namespace platform {

class LetterKeys : public QObject {
 public:
  // Holds for all windows while it lives.
  LetterKeys();

 protected:
  bool eventFilter(QObject* watched, QEvent* event) override;
};

}  // namespace platform
