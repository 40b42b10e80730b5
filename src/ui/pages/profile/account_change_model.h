// What the pages have in common that change the signed-in account: one change at a time, and what
// the service said when it refused.
#pragma once

#include <functional>

#include "providers/account/auth_notifier.h"
#include "ui/model/page_model.h"

namespace ui {

class AccountChangeModel : public PageModel {
  Q_OBJECT
  Q_PROPERTY(bool busy READ busy NOTIFY changed FINAL)
  Q_PROPERTY(QString error READ error NOTIFY changed FINAL)

 public:
  bool busy() const { return busy_; }
  const QString& error() const { return error_; }

 Q_SIGNALS:
  // The change is made: the page has done its work.
  void finished();

 protected:
  using Failure = providers::AuthNotifier::Failure;

  std::shared_ptr<providers::AuthNotifier> account() const {
    return container().holder(providers::authNotifierProvider);
  }
  // Shows the change as under way. `done` runs when it went well, also when the page has gone.
  void submit(kit::Task<Failure> change, std::function<void()> done);

 private:
  kit::Task<> run(kit::Task<Failure> change, std::function<void()> done);

  bool busy_ = false;
  QString error_;
};

}  // namespace ui
