// What lies over the pages of a window.
#pragma once

#include <QObject>
#include <QPointer>
#include <QQmlEngine>
#include <QQuickWindow>

namespace ui {

// The items of the open popups, the one on top first. Their parent objects are the popups.
QList<QQuickItem*> openPopups(const QQuickWindow& window);

// Whether it stands in a menu or a dialog, where keys choose. A popup that `showsPage` is neither.
bool isInDialog(const QObject* item);

// Whether people have it before them: its window is in front, and nothing covers it.
bool isInSight(const QQuickItem& item);

// Fills what it tells this of.
class Sight : public QQuickItem {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(bool clear READ isClear NOTIFY clearChanged FINAL)

 public:
  using QQuickItem::QQuickItem;
  bool isClear() const { return clear_; }

 Q_SIGNALS:
  void clearChanged();

 protected:
  void itemChange(ItemChange change, const ItemChangeData& data) override;

 private:
  void look();

  QPointer<QQuickWindow> window_;
  bool clear_ = false;
};

class Layers : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_SINGLETON
 public:
  // From now on popups get the wheel and the fingers that Qt would keep from them. To be asked for
  // each time one opens, as the last one to ask sees the events first.
  Q_INVOKABLE void guard(QQuickItem* inWindow) { inWindow->window()->installEventFilter(this); }
  // Newer versions of Qt end a turn of the wheel wherever a list finds out that it is longer or
  // shorter than it thought, which is at nearly every row. In this one it goes on.
  Q_INVOKABLE void keepTurning(QQuickItem* list) const;
  // Tab goes from the page into this popup, too, which Qt keeps for those inside.
  Q_INVOKABLE void letTabIn(QQuickItem* popup) const;
  // What a Loader or a list drops is deleted a turn later, but its QML context is gone at once: a
  // press in between would make the popup's way out without one. Nobody has closed it, so nobody
  // is told.
  Q_INVOKABLE void takeAway(QObject* popup) const;
  // How far down a notice can stand, at most so far, without covering a menu or a dialog.
  Q_INVOKABLE qreal aboveQuestions(QQuickItem* notice, qreal y) const;
  // Whether something lies at this place of the window above the popup that the item is in.
  Q_INVOKABLE static bool isCovered(QQuickItem* inside, QPointF place);

 protected:
  bool eventFilter(QObject* watched, QEvent* event) override;
};

}  // namespace ui
