#include "ui/widgets/focus_guard.h"

#include <algorithm>

#include <QQuickWindow>

#include "ui/widgets/last_input.h"

namespace ui {

void FocusGuard::itemChange(ItemChange change, const ItemChangeData& data) {
  if (change == ItemSceneChange) {
    LastInput::instance();  // listens from now on
    if (window_) disconnect(window_, nullptr, this, nullptr);
    window_ = data.window;
    // Later, when the change that is under way is complete.
    if (window_)
      connect(window_, &QQuickWindow::activeFocusItemChanged, this, &FocusGuard::check,
              Qt::QueuedConnection);
  }
  QQuickItem::itemChange(change, data);
}

QQuickItem* FocusGuard::overlay() const {
  const auto layers = window_->contentItem()->childItems();
  const auto found = std::find_if(layers.begin(), layers.end(), [](const QQuickItem* layer) {
    return layer->inherits("QQuickOverlay");
  });
  return found == layers.end() ? nullptr : *found;
}

QQuickItem* FocusGuard::robbed() const {
  const auto* layer = overlay();
  if (!layer) return nullptr;
  const auto* focused = window_->activeFocusItem();
  auto popups = layer->childItems();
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
  if (auto* popup = robbed()) {
    popup->forceActiveFocus(Qt::PopupFocusReason);
    return;
  }
  auto* const focused = window_->activeFocusItem();
  if (!focused || focused == window_->contentItem()) {
    giveBack();
    return;
  }
  const auto* layer = overlay();
  inPopup_ = layer && layer->isAncestorOf(focused);
  if (inPopup_) {
    // What a popup gives the keyboard first shows it to those who use one.
    if (LastInput::instance().wasKey() && focused->property("visualFocus").isValid())
      focused->setProperty("focusReason", Qt::TabFocusReason);
    return;
  }
  last_ = focused;
  lastWasMarked_ = focused->property("visualFocus").toBool();
}

void FocusGuard::giveBack() {
  const bool fromPopup = std::exchange(inPopup_, false);
  if (fromPopup && last_ && last_->isVisible() && last_->isEnabled())
    last_->forceActiveFocus(lastWasMarked_ ? Qt::TabFocusReason : Qt::PopupFocusReason);
  else if (pages_)
    pages_->setFocus(true);
}

}  // namespace ui
