#include "ui/theme/theme.h"

#include <QGuiApplication>
#include <QQuickItem>
#include <QQuickWindow>

#include "ui/theme/app_colors.h"

namespace ui {
namespace {

// What an object gets its look from: the item around it. What a popup shows lies in the window's
// overlay, but belongs to the place where the popup was declared.
QObject* placeOf(const QObject& object) {
  const auto* item = qobject_cast<const QQuickItem*>(&object);
  if (!item) return object.parent();
  if (item->parent() && item->parent()->inherits("QQuickPopup")) return item->parent();
  if (item->parentItem()) return item->parentItem();
  auto* window = item->window();
  return window && window->contentItem() == item ? window : nullptr;
}

}  // namespace

void Theme::settle() const {
  if (settled_) return;
  auto* self = const_cast<Theme*>(this);
  self->settled_ = true;
  // Who asks is about to hear it.
  const QSignalBlocker silent(self);
  self->followOwner();
  if (auto* place = placeOf(*parent()))
    self->moveBelow(place);
  else if (const auto* item = qobject_cast<QQuickItem*>(parent()))  // made before its window
    self->wide_ = isWide(item->width(), item->height());
}

void Theme::followOwner() {
  if (auto* item = qobject_cast<QQuickItem*>(parent())) {
    connect(item, &QQuickItem::parentChanged, this, [this] { moveBelow(placeOf(*parent())); });
  } else if (auto* window = qobject_cast<QQuickWindow*>(parent())) {
    const auto measure = [this, window] { takeWide(isWide(window->width(), window->height())); };
    connect(window, &QWindow::widthChanged, this, measure);
    connect(window, &QWindow::heightChanged, this, measure);
    measure();
  }
}

void Theme::moveBelow(QObject* place) {
  // What is taken out of the tree is about to go, and keeps its look until then.
  if (!place) return;
  auto* above = qobject_cast<Theme*>(qmlAttachedPropertiesObject<Theme>(place));
  if (!above || above == above_) return;
  if (above_) disconnect(above_, nullptr, this, nullptr);
  above_ = above;
  const auto meetingToo = [this] {
    if (!ownOfMeeting_) takeOfMeeting(above_->isOfMeeting());
  };
  connect(above, &Theme::changed, this, meetingToo);
  meetingToo();
  if (parent()->isWindowType()) return;  // as wide as itself
  const auto wideToo = [this] { takeWide(above_->isWide()); };
  connect(above, &Theme::wideChanged, this, wideToo);
  wideToo();
}

void Theme::takeOfMeeting(bool ofMeeting) {
  if (std::exchange(ofMeeting_, ofMeeting) != ofMeeting) Q_EMIT changed();
}

void Theme::takeWide(bool wide) {
  if (std::exchange(wide_, wide) != wide) Q_EMIT wideChanged();
}

bool Theme::isOfMeeting() const {
  if (!ownOfMeeting_) settle();
  return ofMeeting_;
}

void Theme::setOfMeeting(bool ofMeeting) {
  ownOfMeeting_ = true;
  takeOfMeeting(ofMeeting);
}

void Theme::inherit() {
  ownOfMeeting_ = false;
  settle();
  takeOfMeeting(above_ && above_->isOfMeeting());
}

bool Theme::isWide() const {
  settle();
  return wide_;
}

bool Theme::isWide(qreal width, qreal height) { return isWideLayout(width, height); }

QString Theme::fontFamily() { return QGuiApplication::font().family(); }

}  // namespace ui
