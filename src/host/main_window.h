// The program's one main window. It stays hidden until the application has put content into it.
#pragma once

#include <QQuickView>

#include "platform/desktop/in_sight.h"
#include "platform/desktop/title_bar_theme.h"

namespace host {

class MainWindow : public QQuickView {
  Q_OBJECT

 public:
  explicit MainWindow(QQmlEngine& engine);

 Q_SIGNALS:
  void firstFrameShown();
  void closed();

 protected:
  bool event(QEvent* event) override;

 private:
  platform::TitleBarTheme titleBarTheme_{*this};
  platform::InSight inSight_{*this};
};

}  // namespace host
