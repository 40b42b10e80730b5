// Short messages at the bottom of the window, one at a time: a new one replaces the old. What must
// be read or offers something to do waits for its turn, and comes back for the rest of its time
// when a passing one has come between. What runs out while the user is in another program comes
// again when he is back, unless he has read it.
#pragma once

#include <algorithm>
#include <functional>

#include <QList>
#include <QObject>
#include <QQmlEngine>

#include "ui/widgets/reading_time.h"

namespace ui {

class Toasts : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_SINGLETON
  Q_PROPERTY(QString message READ message NOTIFY changed FINAL)
  Q_PROPERTY(bool visible READ isVisible NOTIFY changed FINAL)
  // Of its button, which closes it; empty without one.
  Q_PROPERTY(QString actionLabel READ actionLabel NOTIFY changed FINAL)
  Q_PROPERTY(qreal offset READ offset NOTIFY changed FINAL)
 public:
  static Toasts& instance();
  static Toasts* create(QQmlEngine*, QJSEngine*);

  struct Action {
    QString label;
    std::function<void()> run;
  };
  Q_INVOKABLE void show(const QString& message, int milliseconds = 3000);
  // `later` is what it says when it comes again, perhaps on another page.
  void show(const QString& message, int milliseconds, Action action, const QString& later = {});
  void showInTurn(const QString& message, int milliseconds) { show(message, milliseconds, {}); }
  Q_INVOKABLE void act();
  // Also what waits.
  Q_INVOKABLE void hide();

  QString message() const { return shown_.message; }
  QString actionLabel() const { return shown_.action.label; }
  bool isVisible() const { return !time_.isOver(); }
  // How far above the window's bottom edge it stands: where it appeared, or higher when a page with
  // a bar of its own has opened since.
  qreal offset() const { return std::max(offset_, bottomOffset_); }

  // How far above that edge there is room for the next ones.
  qreal bottomOffset() const { return bottomOffset_; }
  void setBottomOffset(qreal offset);
  // While set, nothing new is shown. What must be read comes afterwards.
  bool isSuppressed() const { return suppressed_; }
  void suppress(bool on);
  // While others look at this screen. What was to be read before is for the user alone, and comes
  // afterwards.
  void setOverlooked(bool on);

 Q_SIGNALS:
  void changed();

 private:
  Toasts();

  struct Toast {
    QString message;
    int milliseconds = 0;
    Action action;
    bool hasTurn = false;
    QString later = {};
  };
  void present(Toast toast);
  void next();
  void leaveUnread();
  void bringBack();

  ReadingTime time_;
  bool suppressed_ = false;
  bool overlooked_ = false;
  Toast shown_;
  QList<Toast> waiting_;
  QList<Toast> unread_;  // they wait for the user
  qreal bottomOffset_ = 24;
  qreal offset_ = 24;
};

inline void showAppToast(const QString& message, int milliseconds = 3000) {
  Toasts::instance().show(message, milliseconds);
}
// Where a file is that has come, for as long as one needs to read it.
void showSavedToast(const QString& path);
inline void hideAppToast() { Toasts::instance().hide(); }

}  // namespace ui
