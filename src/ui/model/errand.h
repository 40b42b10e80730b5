// Something that a page does once at a time, such as an export. It shows that it runs:
//
//   Errand export_{*this};
//   Q_PROPERTY(bool exporting READ exporting NOTIFY changed)     export_.isRunning()
//   export_.run([this] { return exportReport(…); }, u"[reports] exporting"_s);
#pragma once

#include <QPointer>
#include <QScopeGuard>

#include "kit/tasks.h"
#include "ui/model/page_model.h"

namespace ui {

class Errand {
 public:
  explicit Errand(PageModel& page) : page_(page) {}

  bool isRunning() const { return running_; }
  // Nothing happens while it runs already.
  template <typename Begin>
  void run(Begin begin, const QString& name) {
    if (running_) return;
    running_ = true;
    Q_EMIT page_.changed();
    kit::spawn(finish(*this, &page_, begin()), name);
  }

 private:
  static kit::Task<> finish(Errand& errand, QPointer<PageModel> page, kit::Task<> task) {
    const auto over = qScopeGuard([&] {
      if (!page) return;
      errand.running_ = false;
      Q_EMIT page->changed();
    });
    co_await task;
  }

  PageModel& page_;
  bool running_ = false;
};

}  // namespace ui
