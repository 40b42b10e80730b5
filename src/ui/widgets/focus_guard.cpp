#include "ui/widgets/focus_guard.h"

#include <algorithm>

#include <QQuickWindow>

#include "ui/widgets/last_input.h"
#include "ui/widgets/layers.h"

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

QQuickItem* FocusGuard::robbed() const {
  const auto* focused = window_->activeFocusItem();
  for (auto* popup : openPopups(*window_)) {
    if (focused && (popup == focused || popup->isAncestorOf(focused))) return nullptr;
    if (popup->parent()->property("holdsKeys").toBool()) return popup;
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
  // What gets the keyboard by itself shows it to those who use one.
  if (LastInput::instance().wasKey() && focused->property("visualFocus").isValid())
    focused->setProperty("focusReason", Qt::TabFocusReason);
  const auto popups = openPopups(*window_);
  const auto around = std::ranges::find_if(
      popups, [&](const auto* popup) { return popup == focused || popup->isAncestorOf(focused); });
  inPopup_ = around != popups.end();
  if (inPopup_) {
    // A notice whose button had it says something else now.
    const bool isNotice = !(*around)->parent()->property("holdsKeys").isValid();
    if (isNotice && focused->parentItem() == *around) giveBack();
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
