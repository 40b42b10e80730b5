// Helpers of captures: a thread with an event loop, and the slot through which frames leave.
#pragma once

#include <functional>
#include <memory>
#include <mutex>

#include <QCoreApplication>
#include <QObject>
#include <QThread>

#include "kit/tasks.h"
#include "media/capture/capture.h"

namespace media {

// Objects that belong to this thread are made and destroyed inside run and post.
class WorkerThread {
 public:
  explicit WorkerThread(const QString& name) {
    thread_.setObjectName(name);
    context_.moveToThread(&thread_);
    thread_.start();
  }
  // Ends after what was posted before.
  ~WorkerThread() {
    post([this] { thread_.quit(); });
    thread_.wait();
  }

  QObject* context() { return &context_; }
  void post(std::function<void()> call) {
    QMetaObject::invokeMethod(&context_, std::move(call), Qt::QueuedConnection);
  }
  // Ends on the application's thread, with the exception of the call.
  kit::Task<> run(std::function<void()> call) {
    const kit::Completer<> done;
    post([call = std::move(call), done] {
      std::exception_ptr error;
      try {
        call();
      } catch (...) {
        error = std::current_exception();
      }
      toApplication([done, error] { error ? done.fail(error) : done.complete(); });
    });
    co_await done;
  }

  static void toApplication(std::function<void()> call) {
    if (auto* const application = QCoreApplication::instance())
      QMetaObject::invokeMethod(application, std::move(call), Qt::QueuedConnection);
  }

 private:
  QThread thread_;
  QObject context_;
};

// Hands frames on until it is closed; closing waits for a frame on its way.
template <typename Frame>
class FrameOutlet {
 public:
  explicit FrameOutlet(typename Capture<Frame>::Receiver receiver)
      : receiver_(std::move(receiver)) {}

  void send(const Frame& frame) {
    const std::lock_guard lock(mutex_);
    if (receiver_.frame) receiver_.frame(frame);
  }
  void close() {
    const std::lock_guard lock(mutex_);
    receiver_ = {};
  }
  // From any thread: tells the application that the device is gone, unless it was closed meanwhile.
  static void reportEnd(std::shared_ptr<FrameOutlet> outlet) {
    WorkerThread::toApplication([outlet] {
      const auto ended = outlet->receiver_.ended;
      if (ended) ended();
    });
  }

 private:
  std::recursive_mutex mutex_;
  typename Capture<Frame>::Receiver receiver_;
};

}  // namespace media
