/*
 * Lets an item speak to screen readers. The setters only store words and call looking_; look then
 * compares them with what was heard last and decides by the state of that moment what is still
 * worth saying. tell speaks at once. Both end in say, which wraps each text in a Saying of its own
 * and announces it.
 */
#include "ui/widgets/spoken.h"

#include <algorithm>
#include <array>

#include <QPointer>
#include <QQuickWindow>

namespace ui {
namespace {

// Something said: each is a thing of its own, as readers say no thing twice. What it was said in
// may be gone when they ask for the words.
class Saying : public QAccessibleInterface {
 public:
  Saying(QQuickItem* item, QString text, QAccessible::Role role)
      : window_(item->window()), item_(item), text_(std::move(text)), role_(role) {}

  bool isValid() const override { return window_ != nullptr; }
  QObject* object() const override { return nullptr; }
  QWindow* window() const override { return window_; }
  QAccessibleInterface* parent() const override {
    // Readers name everything around it, which is no part of a notice.
    for (QQuickItem* around = role_ == QAccessible::Notification ? nullptr : item_.data(); around;
         around = around->parentItem())
      if (auto* const heard = QAccessible::queryAccessibleInterface(around)) return heard;
    return QAccessible::queryAccessibleInterface(window_);
  }
  QAccessibleInterface* child(int) const override { return nullptr; }
  QAccessibleInterface* childAt(int, int) const override { return nullptr; }
  int childCount() const override { return 0; }
  int indexOfChild(const QAccessibleInterface*) const override { return -1; }

  QString text(QAccessible::Text kind) const override {
    return kind == QAccessible::Name ? text_ : QString();
  }
  void setText(QAccessible::Text, const QString&) override {}
  QRect rect() const override { return {}; }
  QAccessible::Role role() const override { return role_; }
  QAccessible::State state() const override {
    QAccessible::State state;
    state.focusable = state.focused = role_ != QAccessible::Notification;
    return state;
  }

 private:
  QPointer<QQuickWindow> window_;
  QPointer<QQuickItem> item_;
  QString text_;
  QAccessible::Role role_;
};

}  // namespace

Spoken::Spoken(QObject* owner) : QObject(owner), item_(qobject_cast<QQuickItem*>(owner)) {
  if (!item_) {
    qWarning("Spoken is attached to items only");
    return;
  }
  connect(item_, &QQuickItem::visibleChanged, &looking_, &Later::call);
  connect(&looking_, &Later::due, this, &Spoken::look);
}

void Spoken::setNews(const QString& news) {
  if (news_ == news) return;
  news_ = news;
  looking_.call();
  Q_EMIT changed();
}

void Spoken::setRemark(const QString& remark) {
  if (remark_ == remark) return;
  remark_ = remark;
  // Noted when the remark changes and asked again in look, so it is spoken only if the focus was
  // beside it both times.
  isRemarkNew_ = hasKeyboardBeside();
  looking_.call();
  Q_EMIT changed();
}

void Spoken::setCurrent(const QString& current) {
  if (current_ == current) return;
  current_ = current;
  looking_.call();
  Q_EMIT changed();
}

void Spoken::tell(const QString& text) {
  say(text, QAccessible::Notification, QAccessible::ObjectShow);
}

bool Spoken::hasKeyboardBeside() const {
  const auto* const control = item_->parentItem();
  // The focus has to lie inside the item's parent; the parent itself does not count as its own
  // ancestor.
  const auto* const focused = item_->window() ? item_->window()->activeFocusItem() : nullptr;
  return control && focused && control->isAncestorOf(focused);
}

void Spoken::look() {
  // A hidden item counts as having no news, so the same words are said again once it is shown
  // anew.
  QString news = item_->window() && item_->isVisible() ? news_.trimmed() : QString();
  // Only the comparison loses its digits: from "3 files left" to "2 files left" nothing is said,
  // but when the words change the full text is spoken, number included.
  if (counts_) news.removeIf([](QChar letter) { return letter.isDigit(); });
  if (std::exchange(heardNews_, news) != news && !news.isEmpty()) tell(news_.trimmed());
  if (std::exchange(isRemarkNew_, false) && !remark_.isEmpty() && hasKeyboardBeside())
    tell(remark_);
  // Who comes to a control hears this with its name.
  const QString before = std::exchange(heardCurrent_, current_);
  // The first value stays silent, and one that changed without the focus is noted as heard, so it
  // is not said later.
  if (before != current_ && !before.isEmpty() && !current_.isEmpty() && item_->hasActiveFocus())
    say(current_, QAccessible::ListItem, QAccessible::Focus);
}

void Spoken::say(const QString& text, QAccessible::Role role, QAccessible::Event event) {
  if (!QAccessible::isActive()) return;
  // Shared by all items: the last 32 sayings stay registered, as readers ask for the words after
  // the event. The 33rd deletes the first, which has to happen before the shift drops its id. Zero
  // marks a free place.
  static std::array<QAccessible::Id, 32> said{};
  if (said.back()) QAccessible::deleteAccessibleInterface(said.back());
  std::shift_right(said.begin(), said.end(), 1);
  auto* const saying = new Saying(item_, text, role);
  said.front() = QAccessible::registerAccessibleInterface(saying);
  QAccessibleEvent told(saying, event);
  QAccessible::updateAccessibility(&told);
}

}  // namespace ui
