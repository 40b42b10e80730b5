#include "ui/widgets/unasked.h"

#include <QQuickWindow>

#include "ui/widgets/heard_button.h"
#include "ui/widgets/last_input.h"

using namespace std::chrono_literals;

namespace ui {
namespace {

constexpr kit::Duration glance = 500ms;
constexpr kit::Duration answerTime = 2s;  // of a service that does what a press has asked for

// Calls for everything around the button that may change by itself.
template <typename Call>
bool anyAround(const QQuickItem& button, Call call) {
  for (auto* item = &button; item; item = item->parentItem()) {
    auto* const attached = qobject_cast<Unasked*>(
        qmlAttachedPropertiesObject<Unasked>(const_cast<QQuickItem*>(item), false));
    if (attached && call(*attached)) return true;
  }
  return false;
}

}  // namespace

Unasked::Unasked(QObject* owner) : QObject(owner), item_(qobject_cast<QQuickItem*>(owner)) {
  if (item_)
    connect(item_, &QQuickItem::heightChanged, this, [this] {
      if (isScrolled()) changed(0);
    });
  else
    qWarning("Unasked is attached to items only");
}

std::shared_ptr<kit::Clock>& Unasked::clock() {
  static std::shared_ptr<kit::Clock> clock = std::make_shared<kit::SystemClock>();
  return clock;
}

void Unasked::setMatter(const QVariant& matter) {
  if (matter_ == matter) return;
  matter_ = matter;
  // Whoever is muted just after he has unmuted himself must not undo that.
  if (unanswered_ > 0)
    --unanswered_;
  else
    pressed_.reset();
  changed(0);
  Q_EMIT matterChanged();
}

void Unasked::setRows(const QVariant& list) {
  auto* const rows = qvariant_cast<QAbstractItemModel*>(list);
  if (rows_ == rows) return;
  if (rows_) disconnect(rows_, nullptr, this, nullptr);
  rows_ = rows;
  if (rows) {
    using Model = QAbstractItemModel;
    const auto from = [this](const QModelIndex&, int first) { changed(first); };
    connect(rows, &Model::rowsInserted, this, from);
    connect(rows, &Model::rowsRemoved, this,
            [this](const QModelIndex&, int first) { changed(isScrolled() ? 0 : first); });
    connect(rows, &Model::rowsMoved, this,
            [this](const QModelIndex&, int first, int, const QModelIndex&, int to) {
              changed(std::min(first, to));
            });
    connect(rows, &Model::modelReset, this, [this] { changed(0); });
  }
  Q_EMIT rowsChanged();
}

void Unasked::setOwner(const QVariant& owner) {
  if (owner_ == owner) return;
  owner_ = owner;
  made_ = now();
  seen_ = calm_ = {};
  Q_EMIT ownerChanged();
}

// At its end, all rows come down when one of them goes, or when the list grows.
bool Unasked::isScrolled() const {
  const QVariant atBeginning = item_->property("atYBeginning");
  return atBeginning.isValid() && !atBeginning.toBool();
}

bool Unasked::isOwnDoing() const {
  return now() < made_ + glance || (!once_ && pressed_ && now() < *pressed_ + answerTime);
}

void Unasked::changed(int firstRow) {
  if (isOwnDoing()) return;
  if (now() >= seen_) moved_.clear();
  wait(firstRow);
}

void Unasked::begin() {
  if (auto* const button = item_->scopedFocusItem()) button->setFocus(false);
  item_->setFocus(true);
  HeardButton::renew(*item_);
  wait(0);
}

void Unasked::wait(int firstRow) {
  moved_[firstRow] = seen_ = now() + glance;
  connect(&LastInput::instance(), &LastInput::keyPressed, this, &Unasked::keyPressed,
          Qt::UniqueConnection);
  keyPressed();
}

void Unasked::keyPressed() {
  if (now() < seen_ || now() < calm_) {
    // After his own press only the second half of a double one comes too early.
    const bool isOwn = matter_.isValid() && once_ && pressed_ && now() < *pressed_ + answerTime;
    calm_ = isOwn ? seen_ : now() + glance;
    timer_ = clock()->after(glance, [this] { Q_EMIT freshChanged(); });
  } else {
    disconnect(&LastInput::instance(), nullptr, this, nullptr);
  }
  Q_EMIT freshChanged();
}

// All of it, or the rows that have moved.
bool Unasked::covers(const QQuickItem& button, Hand hand) const {
  const auto first = std::ranges::find_if(
      moved_, [hand](kit::Duration seen) { return hand == Hand::keyboard || now() < seen; });
  if (first == moved_.end()) return false;
  if (first.key() == 0) return true;
  const auto* const content = item_->property("contentItem").value<QQuickItem*>();
  const auto* row = &button;
  while (row && row->parentItem() != content) row = row->parentItem();
  if (!row) return false;
  int index = -1;
  QMetaObject::invokeMethod(item_, "indexAt", Q_RETURN_ARG(int, index),
                            Q_ARG(qreal, row->x() + row->width() / 2),
                            Q_ARG(qreal, row->y() + row->height() / 2));
  return index < 0 || index >= first.key();
}

bool Unasked::holds(const QQuickItem& button, Hand hand) {
  return anyAround(button, [&](const Unasked& one) {
    if (one.stops_ || !(hand == Hand::mouse ? one.mouse_ : one.keys_)) return false;
    return now() < (hand == Hand::mouse ? one.seen_ : one.calm_) && one.covers(button, hand);
  });
}

void Unasked::pressed(const QQuickItem& button) {
  anyAround(button, [](Unasked& one) {
    if (!one.pressed_ || now() >= *one.pressed_ + answerTime) one.unanswered_ = 0;
    one.pressed_ = now();
    ++one.unanswered_;
    return false;
  });
}

}  // namespace ui
