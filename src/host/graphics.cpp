#include "host/graphics.h"

#include <QtGui/private/qopenglcontext_p.h>
#include <QThread>

namespace host {

Graphics::Graphics() {
  shared_.moveToThread(nullptr);
  loading_ = std::thread([this] { shared_.create(); });
}

Graphics::~Graphics() {
  if (loading_.joinable()) loading_.join();
  qt_gl_set_global_share_context(nullptr);
}

void Graphics::finishLoading() {
  loading_.join();
  shared_.moveToThread(QThread::currentThread());
  // Without OpenGL the windows do without it, too.
  if (shared_.isValid()) qt_gl_set_global_share_context(&shared_);
}

}  // namespace host
