// A window with the program's pages, used through its keys and its mouse.
#pragma once

#include <QQmlApplicationEngine>
#include <QQuickItem>
#include <QQuickWindow>
#include <QTest>

#include "testing/testing.h"
#include "ui/model/page_model.h"

class PageDriver {
 public:
  // `window` names the QML file of another window than the usual one.
  PageDriver(kit::Container& container, QSize size,
             const QString& window = QStringLiteral("Shot/PageWindow")) {
    ui::provideContainer(engine_, container);
    engine_.setInitialProperties({{"width", size.width()}, {"height", size.height()}});
    engine_.load(QUrl("qrc:/qt-project.org/imports/Palvora/" + window + ".qml"));
    window_ = qobject_cast<QQuickWindow*>(engine_.rootObjects().value(0));
    if (!window_) throw std::runtime_error("the window did not load");
    window_->requestActivate();
    testing_kit::waitUntil([this] { return window_->isActive(); });
  }

  // Pages that were closed go now, not after their container.
  ~PageDriver() { QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete); }

  QQuickWindow& window() { return *window_; }

  // Something visible with this text; null when there is none.
  QQuickItem* find(const QString& text) const { return find(window_->contentItem(), text); }
  bool shows(const QString& text) const {
    return testing_kit::waitUntil([&] { return find(text); });
  }

  void click(const QString& text) {
    ASSERT_TRUE(shows(text)) << text.toStdString();
    const auto middle = [&] {
      const auto* item = find(text);
      return item ? item->mapToScene({item->width() / 2, item->height() / 2}).toPoint() : QPoint();
    };
    // What has just opened may not have found its place yet.
    QPoint place = middle();
    const QRect inside(QPoint(), window_->size());
    ASSERT_TRUE(testing_kit::waitUntil([&] {
      const QPoint before = std::exchange(place, middle());
      return place == before && inside.contains(place);
    })) << text.toStdString();
    QTest::mouseClick(window_, Qt::LeftButton, {}, place);
  }
  void type(const QString& text) {
    for (const QChar c : text) QTest::keyClick(window_, c.toLatin1());
  }
  void press(Qt::Key key) { QTest::keyClick(window_, key); }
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

  QQmlApplicationEngine engine_;
  QQuickWindow* window_ = nullptr;
};
