#include "ui/widgets/layers.h"

#include <algorithm>

#include <private/qquickitem_p.h>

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

void Layers::letTabIn(QQuickItem* popup) const {
  QQuickItemPrivate::get(popup)->isTabFence = false;
}

bool Layers::isCovered(QQuickItem* inside, QPointF place) const {
  for (const auto* popup : openPopups(*inside->window())) {
    if (popup->isAncestorOf(inside)) return false;
    if (popup->contains(popup->mapFromScene(place))) return true;
  }
  return false;
}

bool Layers::eventFilter(QObject* watched, QEvent* event) {
  if (event->type() != QEvent::Wheel) return false;
  const QPointF place = static_cast<QWheelEvent*>(event)->position();
  for (const auto* popup : openPopups(*static_cast<QQuickWindow*>(watched))) {
    if (popup->isEnabled() && popup->contains(popup->mapFromScene(place))) {
      watched->event(event);
      return true;
    }
    if (popup->parent()->property("modal").toBool()) return false;
  }
  return false;
}

}  // namespace ui
