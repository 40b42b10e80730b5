// The least that a Qt Quick program can be: what startup_benchmark compares with.
#include <cstdio>

#include <QGuiApplication>
#include <QQmlComponent>
#include <QQuickView>

int main(int count, char** values) {
  QGuiApplication program(count, values);
  QQuickView window;
  QQmlComponent content(window.engine());
  content.setData("import QtQuick; Rectangle { color: \"white\" }", {});
  window.setContent({}, &content, content.create());
  window.setResizeMode(QQuickView::SizeRootObjectToView);
  window.resize(1280, 720);
  QObject::connect(
      &window, &QQuickWindow::frameSwapped, &window, [] { std::fputs("first frame\n", stderr); },
      static_cast<Qt::ConnectionType>(Qt::QueuedConnection | Qt::SingleShotConnection));
  window.show();
  return program.exec();
}
