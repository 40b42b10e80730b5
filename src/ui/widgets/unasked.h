// What comes by itself, or comes to mean something else, takes no press for half a second: whoever
// presses at that moment means what he saw before. Who is typing goes on typing, so for keys it
// takes half a second without any. Attached to an item, for every Pressable in it:
//
//   Unasked.begin()             something new stands here; nothing in it has the keyboard
//   Unasked.matter: microphone  what a press is about, where others can change that
//   Unasked.rows: people        of a list: whoever comes or goes moves all below
//   Unasked.keys: false         keys mean the row that shows their ring, wherever that has moved
//   Unasked.mouse: false        a click means what the pointer has gone to since
//   Unasked.owner: identity     of a row that is used again for others: what differs then is no
//   change
//   Unasked.stops: microphoneOn a press ends what is the user's own, and is never too early
//   Unasked.once: true          a second press would undo the first: his own changes count, too
//
// Changes that follow a press in the item are its user's own and count for nothing, of the matter
// one for each press; so do those while it is being opened.
#pragma once

#include <QAbstractItemModel>
#include <QPointer>
#include <QQuickItem>

#include "kit/clock.h"

namespace ui {

class Unasked : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("It is attached to items")
  QML_ATTACHED(Unasked)
  Q_PROPERTY(QVariant matter READ matter WRITE setMatter NOTIFY matterChanged FINAL)
  // Lists of plain values count as rows that never change.
  Q_PROPERTY(QVariant rows READ rows WRITE setRows NOTIFY rowsChanged FINAL)
  Q_PROPERTY(bool keys MEMBER keys_ NOTIFY keysChanged FINAL)
  Q_PROPERTY(bool mouse MEMBER mouse_ NOTIFY mouseChanged FINAL)
  Q_PROPERTY(QVariant owner READ owner WRITE setOwner NOTIFY ownerChanged FINAL)
  Q_PROPERTY(bool stops MEMBER stops_ NOTIFY stopsChanged FINAL)
  Q_PROPERTY(bool once MEMBER once_ NOTIFY onceChanged FINAL)
  Q_PROPERTY(bool fresh READ isFresh NOTIFY freshChanged FINAL)

 public:
  explicit Unasked(QObject* owner);
  static Unasked* qmlAttachedProperties(QObject* owner) { return new Unasked(owner); }

  QVariant matter() const { return matter_; }
  void setMatter(const QVariant& matter);
  QVariant rows() const { return QVariant::fromValue(rows_.data()); }
  void setRows(const QVariant& list);
  QVariant owner() const { return owner_; }
  void setOwner(const QVariant& owner);
  bool isFresh() const { return now() < calm_; }
  Q_INVOKABLE void begin();

  enum class Hand { mouse, keyboard };
  // Whether a press on it comes too early.
  static bool holds(const QQuickItem& button, Hand hand);
  static void pressed(const QQuickItem& button);

  // Tests move it by hand.
  static std::shared_ptr<kit::Clock>& clock();

 Q_SIGNALS:
  void matterChanged();
  void rowsChanged();
  void keysChanged();
  void mouseChanged();
  void ownerChanged();
  void stopsChanged();
  void onceChanged();
  void freshChanged();

 private:
  static kit::Duration now() { return clock()->monotonic(); }
  bool isScrolled() const;
  bool isOwnDoing() const;
  void changed(int firstRow);
  void wait(int firstRow);
  void keyPressed();
  bool covers(const QQuickItem& button, Hand hand) const;

  QQuickItem* item_;
  QVariant matter_;
  QPointer<QAbstractItemModel> rows_;
  bool keys_ = true;
  bool mouse_ = true;
  QVariant owner_;
  bool stops_ = false;
  bool once_ = false;
  QMap<int, kit::Duration> moved_;  // from which row on, and when the mouse may press there
  kit::Duration made_ = now();
  std::optional<kit::Duration> pressed_;
  int unanswered_ = 0;     // presses that have not changed the matter yet
  kit::Duration seen_{0};  // when the mouse may press
  kit::Duration calm_{0};  // when keys may
  kit::Timer timer_;
};

}  // namespace ui
