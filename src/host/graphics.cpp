#include "host/graphics.h"

#include <unistd.h>

#include <QtGui/private/qopenglcontext_p.h>
#include <QCoreApplication>
#include <QFile>
#include <QQuickWindow>
#include <QThread>

namespace host {
namespace {

// What a start without OpenGL tells the next one.
constexpr const char* withoutOpenGL = "PALVORA_WITHOUT_OPENGL";
char** arguments = nullptr;
QtMessageHandler usual = nullptr;

// Where a driver was updated and the computer not restarted yet, the toolkit itself may end the
// program. It starts anew instead: the first image has settled how it draws.
void outlive(QtMsgType type, const QMessageLogContext& context, const QString& text) {
  usual(type, context, text);
  if (type != QtFatalMsg) return;
  qputenv(withoutOpenGL, "1");
  execv(QFile::encodeName(QCoreApplication::applicationFilePath()), arguments);
}

}  // namespace

Graphics::Graphics(char** values) {
  if (qEnvironmentVariableIsSet(withoutOpenGL)) {
    // Not for programs that are opened from here.
    qunsetenv(withoutOpenGL);
    QQuickWindow::setGraphicsApi(QSGRendererInterface::Software);
    return;
  }
  arguments = values;
  usual = qInstallMessageHandler(outlive);
  shared_.moveToThread(nullptr);
  loading_ = std::thread([this] {
    if (!shared_.create()) qFatal("There is no OpenGL");
  });
}

Graphics::~Graphics() {
  if (loading_.joinable()) loading_.join();
  qt_gl_set_global_share_context(nullptr);
}

void Graphics::finishLoading() {
  if (!loading_.joinable()) return;
  loading_.join();
  qInstallMessageHandler(usual);
  shared_.moveToThread(QThread::currentThread());
  qt_gl_set_global_share_context(&shared_);
}

}  // namespace host
