// Messages near the top of the window, one at a time. Those that ask for a decision wait for one
// another; what is only to be known passes before them. Each ends when its reason is gone. The page
// of the meeting shows them with a RoomActionToast.
#pragma once

#include <functional>
#include <optional>

#include <QList>
#include <QObject>
#include <QQmlEngine>

#include "ui/widgets/reading_time.h"

namespace ui {

struct RoomToast {
  struct Action {
    QString label;
    std::function<void()> run;  // may be empty: then the button only closes the message
  };
  QString message;
  std::optional<Action> primary;
  std::optional<Action> secondary;
  // Of several that wait about the same, only the newest is shown.
  QString subject;
  // Whether there is still a reason for it; empty: always.
  std::function<bool()> holds;
};

class RoomToasts : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_SINGLETON
  Q_PROPERTY(bool visible READ isVisible NOTIFY changed FINAL)
  Q_PROPERTY(QString message READ message NOTIFY changed FINAL)
  Q_PROPERTY(QString primaryLabel READ primaryLabel NOTIFY changed FINAL)
  Q_PROPERTY(QString secondaryLabel READ secondaryLabel NOTIFY changed FINAL)
 public:
  static RoomToasts& instance();
  static RoomToasts* create(QQmlEngine*, QJSEngine*);

  // Without a time it stays until it is answered or hidden.
  void show(RoomToast toast, std::optional<int> milliseconds);
  // Asks each whether it still holds.
  void review();
  // Also what waits.
  void hide();
  Q_INVOKABLE void choosePrimary();
  Q_INVOKABLE void chooseSecondary();

  bool isVisible() const { return shown_.has_value(); }
  QString message() const { return shown_ ? shown_->toast.message : QString(); }
  QString primaryLabel() const { return label(&RoomToast::primary); }
  QString secondaryLabel() const { return label(&RoomToast::secondary); }

 Q_SIGNALS:
  // Another message is shown now, or none.
  void changed();

 private:
  using Choice = std::optional<RoomToast::Action> RoomToast::*;
  struct Entry {
    RoomToast toast;
    std::optional<int> milliseconds;
    bool asks() const { return toast.primary || toast.secondary; }
    bool holds() const { return !toast.holds || toast.holds(); }
  };

  RoomToasts();
  QString label(Choice choice) const;
  void choose(Choice choice);
  Entry rest() const;
  void present(Entry entry);
  void next();

  ReadingTime time_;
  std::optional<Entry> shown_;
  QList<Entry> waiting_;
};

inline void showRoomActionToast(RoomToast toast, std::optional<int> milliseconds = 8000) {
  RoomToasts::instance().show(std::move(toast), milliseconds);
}
inline void hideRoomActionToast() { RoomToasts::instance().hide(); }

}  // namespace ui
