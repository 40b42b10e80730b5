#include "program/program.h"

#include <QGuiApplication>
#include <QQmlComponent>
#include <QQmlEngine>

using namespace Qt::StringLiterals;

namespace program_test {
namespace {

QStringList heard;
QtMessageHandler before = nullptr;

void hear(QtMsgType type, const QMessageLogContext& context, const QString& text) {
  if (text.contains(u".qml"_s)) heard += text;
  before(type, context, text);
}

}  // namespace

QQuickView* Program::view() {
  for (auto* const window : QGuiApplication::topLevelWindows())
    if (auto* const view = qobject_cast<QQuickView*>(window); view && view->isExposed())
      return view;
  return nullptr;
}

bool Program::isOpen() { return view(); }

Program::Program() : WindowDriver(*view()) {
  if (!before) before = qInstallMessageHandler(hear);
  QQmlComponent component(view()->engine());
  component.setData(
      "import QtQml; import Palvora.Navigation; QtObject {"
      "  function location() { return Navigator.location; }"
      "  function go(location) { Navigator.go(location); } }",
      {});
  navigator_.reset(component.create());
  if (!navigator_) throw std::runtime_error(component.errorString().toStdString());
  activate();
}

QString Program::location() const {
  QVariant location;
  QMetaObject::invokeMethod(navigator_.get(), "location", Q_RETURN_ARG(QVariant, location));
  return location.toString();
}

void Program::go(const QString& location) const {
  QMetaObject::invokeMethod(navigator_.get(), "go", Q_ARG(QVariant, location));
}

bool Program::arrivesAt(const QString& place, std::chrono::milliseconds limit) const {
  return testing_kit::waitUntil([&] { return location() == place; }, limit);
}

void Program::signIn(const QString& account) const {
  go(u"/login"_s);
  ASSERT_TRUE(shows(u"Sign in"_s));
  ASSERT_TRUE(testing_kit::waitUntil([&] {
    const auto* const field = window().activeFocusItem();
    return field && field->property("cursorPosition").isValid();
  }));
  testing_kit::rest();
  type(account);
  press(Qt::Key_Tab);
  type(u"palvora1"_s);
  press(Qt::Key_Return);
  ASSERT_TRUE(arrivesAt(u"/home"_s));
}

std::unique_ptr<QObject> Program::make(const QString& file, const QVariantMap& inputs) const {
  QQmlComponent component(view()->engine(),
                          QUrl(u"qrc:/qt-project.org/imports/Palvora/Pages"_s + file));
  std::unique_ptr<QObject> page(component.createWithInitialProperties(inputs));
  if (auto* const item = qobject_cast<QQuickItem*>(page.get())) {
    item->setParentItem(window().contentItem());
    item->setSize(window().size());
  }
  return page;
}

QStringList Program::complaints() { return std::exchange(heard, {}); }

}  // namespace program_test
