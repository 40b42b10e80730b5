// Messages near the top of the window that may ask for a decision. One at a time: a new one
// replaces the old. The page of the meeting shows them with a RoomActionToast.
#pragma once

#include <functional>
#include <optional>

#include <QObject>
#include <QQmlEngine>
#include <QTimer>

namespace ui {

struct RoomToast {
  struct Action {
    QString label;
    std::function<void()> run;  // may be empty: then the button only closes the message
  };
  QString message;
  std::optional<Action> primary;
  std::optional<Action> secondary;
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

  // Without a time it stays until it is hidden or replaced.
  void show(RoomToast toast, std::optional<int> milliseconds);
  Q_INVOKABLE void hide();
  Q_INVOKABLE void choosePrimary();
  Q_INVOKABLE void chooseSecondary();

  bool isVisible() const { return toast_.has_value(); }
  QString message() const { return toast_ ? toast_->message : QString(); }
  QString primaryLabel() const { return label(&RoomToast::primary); }
  QString secondaryLabel() const { return label(&RoomToast::secondary); }

 Q_SIGNALS:
  void changed();

 private:
  using Choice = std::optional<RoomToast::Action> RoomToast::*;

  RoomToasts();
  QString label(Choice choice) const;
  void choose(Choice choice);

  QTimer timer_;
  std::optional<RoomToast> toast_;
};

inline void showRoomActionToast(RoomToast toast, std::optional<int> milliseconds = 8000) {
  RoomToasts::instance().show(std::move(toast), milliseconds);
}
inline void hideRoomActionToast() { RoomToasts::instance().hide(); }

}  // namespace ui
