// A window used as people use it: by the texts in it, with keys and mouse. They look before they
// press: what has come by itself takes no press at first.
#pragma once

#include <QInputMethodEvent>
#include <QQuickItem>
#include <QQuickWindow>
#include <QTest>

#include "testing/testing.h"

namespace testing_kit {

// As a hand does it, which takes a while: what follows the press has happened when the button comes
// up. After the usual pause, in milliseconds, no click is the second half of a double click.
inline void clickAt(QWindow& window, QPoint place, Qt::MouseButton button = Qt::LeftButton,
                    int pause = 1500) {
  QTest::lastMouseTimestamp += pause - 500;  // which Qt adds
  QTest::mousePress(&window, button, {}, place);
  QTest::qWait(40);
  QTest::mouseRelease(&window, button, {}, place);
}

class WindowDriver {
 public:
  explicit WindowDriver(QQuickWindow& window) : window_(&window) {}

  QQuickWindow& window() const { return *window_; }
  void activate() const {
    window_->requestActivate();
    waitUntil([this] { return window_->isActive(); });
  }

  // Something visible with this text; null when there is none.
  QQuickItem* find(const QString& text) const { return find(window_->contentItem(), text); }
  bool shows(const QString& text) const {
    return waitUntil([&] { return find(text); });
  }

  void click(const QString& text) const {
    ASSERT_TRUE(shows(text)) << text.toStdString();
    const auto middle = [&] {
      layOut(*window_->contentItem());
      auto* const item = find(text);
      if (!item) return QPoint();
      return item->mapToScene({item->width() / 2, item->height() / 2}).toPoint();
    };
    // What has just opened may not have found its place yet.
    QPoint place = middle();
    const QRect inside(QPoint(), window_->size());
    ASSERT_TRUE(waitUntil([&] {
      const QPoint before = std::exchange(place, middle());
      return place == before && inside.contains(place) && takesPress(find(text));
    })) << text.toStdString();
    clickAt(*window_, place);
  }
  // As soon as it takes a press.
  void clickOn(const QQuickItem& button) const {
    ASSERT_TRUE(waitUntil([&] { return takesPress(&button); }));
    clickAt(*window_, button.mapToScene({button.width() / 2, button.height() / 2}).toPoint());
  }
  void type(const QString& text) const {
    for (const QChar c : text) QTest::keyClick(window_, c.toLatin1());
  }
  // As an input method tells it: the word that it still puts together, after what it writes.
  static void compose(const QString& word, const QString& written) {
    QInputMethodEvent letters(word, {});
    letters.setCommitString(written);
    QCoreApplication::sendEvent(QGuiApplication::focusObject(), &letters);
  }
  void press(Qt::Key key) const {
    if (key == Qt::Key_Return || key == Qt::Key_Space)
      ASSERT_TRUE(waitUntil([this] { return takesPress(window_->activeFocusItem()); }));
    QTest::keyClick(window_, key);
  }
  QString focusedText() const {
    const auto* item = window_->activeFocusItem();
    return item ? item->property("text").toString() : QString();
  }

 private:
  static QQuickItem* find(QQuickItem* item, const QString& text) {
    if (!item->isVisible()) return nullptr;
    // The deepest one: a button's label and not the button, which may be wider.
    for (auto* child : item->childItems())
      if (auto* found = find(child, text)) return found;
    return item->property("text") == text ? item : nullptr;
  }
  static bool takesPress(const QQuickItem* item) {
    while (item && !item->property("tooEarly").toBool()) item = item->parentItem();
    return !item;
  }
  // Texts, rows and columns find their sizes just before the next frame, and those around them
  // after them: a new text above a button moves the button.
  static void layOut(QQuickItem& item) {
    if (!item.isVisible()) return;
    for (auto* child : item.childItems()) layOut(*child);
    item.ensurePolished();
  }

  QQuickWindow* window_;
};

}  // namespace testing_kit
