#include "ui/widgets/focus_guard.h"

#include <algorithm>

#include <private/qquickaccessibleattached_p.h>
#include <QAccessible>
#include <QQuickWindow>

#include "ui/widgets/last_input.h"
#include "ui/widgets/layers.h"

namespace ui {
namespace {

QQuickItem* popupAround(const QQuickItem& item) {
  const auto popups = openPopups(*item.window());
  const auto around = std::ranges::find_if(
      popups, [&](const auto* popup) { return popup == &item || popup->isAncestorOf(&item); });
  return around == popups.end() ? nullptr : *around;
}

// What says what all of it is.
QQuickItem* namedPart(QQuickItem& popup) {
  QList<QQuickItem*> inside{&popup};
  for (qsizetype i = 0; i < inside.size(); ++i) {
    const auto* const said = QQuickAccessibleAttached::attachedProperties(inside[i]);
    if (said && (said->role() == QAccessible::Dialog || said->role() == QAccessible::Pane) &&
        !said->name().isEmpty())
      return inside[i];
    inside += inside[i]->childItems();
  }
  return nullptr;
}

// Also in the middle of the change, which goes from the outside to the inside.
bool isUsable(const QQuickItem& item) {
  for (const auto* one = &item; one; one = one->parentItem())
    if (!one->isEnabled()) return false;
  return true;
}

bool speaks(QQuickItem& item) {
  const auto* const heard = QAccessible::queryAccessibleInterface(&item);
  return heard && !heard->text(QAccessible::Name).isEmpty();
}

}  // namespace

void FocusGuard::itemChange(ItemChange change, const ItemChangeData& data) {
  if (change == ItemSceneChange) {
    LastInput::instance();  // listens from now on
    if (window_) disconnect(window_, nullptr, this, nullptr);
    window_ = data.window;
    if (window_) {
      connect(window_, &QQuickWindow::activeFocusItemChanged, this, &FocusGuard::remember);
      connect(window_, &QQuickWindow::activeFocusItemChanged, this, &FocusGuard::watchDisabled);
      // Later, when the change that is under way is complete.
      connect(window_, &QQuickWindow::activeFocusItemChanged, this, &FocusGuard::check,
              Qt::QueuedConnection);
    }
  }
  QQuickItem::itemChange(change, data);
}

// At once: what a click has reached opens a menu, which takes the keyboard before all is complete.
void FocusGuard::remember() {
  auto* const focused = window_->activeFocusItem();
  if (!focused || focused == window_->contentItem() || robbed() || popupAround(*focused)) return;
  last_ = focused;
  lastWasMarked_ = focused->property("visualFocus").toBool();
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
  const auto* const around = popupAround(*focused);
  inPopup_ = around;
  if (inPopup_) {
    // A notice whose button had it says something else now.
    const bool isNotice = !around->parent()->property("holdsKeys").isValid();
    if (isNotice && focused->parentItem() == around) return giveBack();
    if (resume()) return;
    auto* const named = speaks(*focused) ? nullptr : namedPart(*focused);
    if (named) {
      standIn_ = named;
      named->forceActiveFocus(Qt::OtherFocusReason);
    }
  } else {
    remember();
  }
}

void FocusGuard::giveBack() {
  const bool fromPopup = std::exchange(inPopup_, false);
  if (fromPopup && last_ && last_->isVisible() && last_->isEnabled())
    last_->forceActiveFocus(lastWasMarked_ ? Qt::TabFocusReason : Qt::PopupFocusReason);
  else if (pages_)
    pages_->setFocus(true);
}

void FocusGuard::watchDisabled() {
  auto* const before = focused_.get();
  focused_ = window_->activeFocusItem();
  if (!before || isUsable(*before) || !popupAround(*before)) return;
  disabled_ = before;
  connect(before, &QQuickItem::enabledChanged, this, &FocusGuard::resume,
          Qt::ConnectionType(Qt::QueuedConnection | Qt::UniqueConnection));
}

// Unless somebody has gone on elsewhere.
bool FocusGuard::resume() {
  const bool isFree = window_ && standIn_ && window_->activeFocusItem() == standIn_;
  if (!isFree || !disabled_ || !disabled_->isEnabled() || !disabled_->isVisible()) return false;
  std::exchange(disabled_, nullptr)->forceActiveFocus(Qt::OtherFocusReason);
  return true;
}

}  // namespace ui
