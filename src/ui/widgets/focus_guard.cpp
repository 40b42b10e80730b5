#include "ui/widgets/focus_guard.h"

#include <algorithm>

#include <QQuickWindow>

namespace ui {

void FocusGuard::itemChange(ItemChange change, const ItemChangeData& data) {
  if (change == ItemSceneChange) {
    if (window_) disconnect(window_, nullptr, this, nullptr);
    window_ = data.window;
    // Later, when the change that is under way is complete.
    if (window_)
      connect(window_, &QQuickWindow::activeFocusItemChanged, this, &FocusGuard::check,
              Qt::QueuedConnection);
  }
  QQuickItem::itemChange(change, data);
}

QQuickItem* FocusGuard::holder() const {
  const auto layers = window_->contentItem()->childItems();
  const auto overlay = std::find_if(layers.begin(), layers.end(), [](const QQuickItem* layer) {
    return layer->inherits("QQuickOverlay");
  });
  if (overlay == layers.end()) return nullptr;
  const auto* focused = window_->activeFocusItem();
  auto popups = (*overlay)->childItems();
  std::stable_sort(popups.begin(), popups.end(),
                   [](const auto* a, const auto* b) { return a->z() < b->z(); });
  for (auto it = popups.rbegin(); it != popups.rend(); ++it) {
    if (focused && (*it == focused || (*it)->isAncestorOf(focused))) return nullptr;
    const auto* popup = (*it)->parent();
    if (popup && popup->property("holdsKeys").toBool()) return *it;
  }
  return nullptr;
}

void FocusGuard::check() {
  if (!window_) return;
  if (auto* popup = holder())
    popup->forceActiveFocus(Qt::PopupFocusReason);
  else if (pages_ && window_->activeFocusItem() == window_->contentItem())
    pages_->setFocus(true);
}

}  // namespace ui
