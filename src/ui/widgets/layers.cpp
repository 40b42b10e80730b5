#include "ui/widgets/layers.h"

#include <algorithm>

#include <private/qquickitem_p.h>
#define emit  // some versions of these want it
#include <private/qquickflickable_p_p.h>
#include <private/qquickpopup_p_p.h>
#undef emit

namespace ui {

QList<QQuickItem*> openPopups(const QQuickWindow& window) {
  const auto layers = window.contentItem()->childItems();
  const auto overlay = std::ranges::find_if(
      layers, [](const QQuickItem* layer) { return layer->inherits("QQuickOverlay"); });
  if (overlay == layers.end()) return {};
  auto items = (*overlay)->childItems();
  items.removeIf([](const QQuickItem* item) { return !item->inherits("QQuickPopupItem"); });
  std::ranges::reverse(items);
  std::ranges::stable_sort(items, std::greater(), &QQuickItem::z);
  return items;
}

bool isInDialog(const QObject* item) {
  for (auto* at = qobject_cast<const QQuickItem*>(item); at; at = at->parentItem())
    if (at->inherits("QQuickPopupItem")) return !at->parent()->property("showsPage").toBool();
  return false;
}

bool isInSight(const QQuickItem& item) {
  if (!item.window() || !item.window()->isActive() || !item.isVisible()) return false;
  const QRectF place = item.mapRectToScene(item.boundingRect());
  for (const auto* popup : openPopups(*item.window())) {
    if (popup->isAncestorOf(&item)) break;
    if (popup->mapRectToScene(popup->boundingRect()).contains(place)) return false;
  }
  return true;
}

// Whatever comes to lie over it is drawn then.
void Sight::itemChange(ItemChange change, const ItemChangeData& data) {
  QQuickItem::itemChange(change, data);
  if (change == ItemSceneChange) {
    if (window_) disconnect(window_, nullptr, this, nullptr);
    window_ = data.window;
    if (window_) {
      connect(window_, &QQuickWindow::afterAnimating, this, &Sight::look);
      connect(window_, &QWindow::activeChanged, this, &Sight::look);
    }
  }
  if (change == ItemVisibleHasChanged) look();
}

void Sight::look() {
  if (const bool clear = isInSight(*this); std::exchange(clear_, clear) != clear)
    Q_EMIT clearChanged();
}

void Layers::keepTurning(QQuickItem* list) const {
  auto* const flickable = qobject_cast<QQuickFlickable*>(list);
  if (!flickable) return;
  // Beyond its ends it really has to come back.
  const auto keep = [flickable] {
    const qreal first = flickable->originY(), y = flickable->contentY(),
                last = first + flickable->contentHeight() - flickable->height();
    if (flickable->isMoving() && y >= first && y <= last)
      QQuickFlickablePrivate::get(flickable)->vData.fixingUp = false;
  };
  // Each turn sets it anew, the first one after it has told of the movement.
  connect(flickable, &QQuickFlickable::movementStarted, flickable, keep, Qt::QueuedConnection);
  connect(flickable, &QQuickFlickable::contentYChanged, flickable, keep);
}

void Layers::letTabIn(QQuickItem* popup) const {
  QQuickItemPrivate::get(popup)->isTabFence = false;
}

void Layers::takeAway(QObject* object) const {
  auto* const popup = qobject_cast<QQuickPopup*>(object);
  // What was opened from it, too: that would give the keyboard to what had it before them all.
  for (auto* const inside : popup->findChildren<QQuickPopup*>()) takeAway(inside);
  const QSignalBlocker silent(popup);
  popup->setExit(nullptr);
  popup->close();
}

// One that closes is left together with its place: there the notice would take the presses of what
// it had covered.
qreal Layers::aboveQuestions(QQuickItem* notice, qreal y) const {
  QList<QRectF> questions;
  for (const auto* popup : openPopups(*notice->window()))
    if (popup->parent()->property("asks").toBool() &&
        popup->parent()->property("holdsKeys").toBool())
      questions += QRectF(popup->position(), popup->size());
  // On its way up it comes to the lowest first.
  std::ranges::sort(questions, std::greater(), &QRectF::bottom);
  for (const auto& question : questions) {
    const QRectF place(notice->x(), y, notice->width(), notice->height());
    if (question.intersects(place)) y = question.top() - notice->height() - 8;
  }
  return y;
}

bool Layers::isCovered(QQuickItem* inside, QPointF place) {
  for (const auto* popup : openPopups(*inside->window())) {
    if (popup->isAncestorOf(inside)) return false;
    if (popup->contains(popup->mapFromScene(place))) return true;
  }
  return false;
}

namespace {

// A popup waits for the finger that pressed beside it and hears no other, also when that one has
// come up after the popup had closed, or was taken by the desktop for a gesture: nobody says so.
// When a finger comes alone, there is none to wait for.
void forgetFingers(const QQuickWindow& window) {
  for (const auto* popup : openPopups(window))
    QQuickPopupPrivate::get(qobject_cast<QQuickPopup*>(popup->parent()))->handleUngrab();
}

// Qt gives no popup the wheel while a modal one lies below it.
bool turnPopup(QQuickWindow& window, QWheelEvent& wheel) {
  for (const auto* popup : openPopups(window)) {
    if (popup->isEnabled() && popup->contains(popup->mapFromScene(wheel.position()))) {
      static_cast<QObject&>(window).event(&wheel);
      return true;
    }
    if (popup->parent()->property("modal").toBool()) return false;
  }
  return false;
}

}  // namespace

bool Layers::eventFilter(QObject* watched, QEvent* event) {
  auto& window = *static_cast<QQuickWindow*>(watched);
  if (event->type() == QEvent::TouchBegin) forgetFingers(window);
  return event->type() == QEvent::Wheel && turnPopup(window, *static_cast<QWheelEvent*>(event));
}

}  // namespace ui
