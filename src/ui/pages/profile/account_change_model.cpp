/*
 * Runs an account change as a coroutine with busy_ set until the answer comes. A Failure with a
 * value becomes error_; an empty one means success and leads to done(), then to finished() if the
 * page is still there.
 */
#include "account_change_model.h"

#include "kit/tasks.h"

using namespace Qt::StringLiterals;

namespace ui {

void AccountChangeModel::submit(kit::Task<Failure> change, std::function<void()> done) {
  kit::spawn(run(std::move(change), std::move(done)), u"[profile] changing the account"_s);
}

kit::Task<> AccountChangeModel::run(kit::Task<Failure> change, std::function<void()> done) {
  const auto open = life();
  busy_ = true;
  error_.clear();
  Q_EMIT changed();
  const Failure failure = co_await change;
  if (!failure) done();
  if (!open) co_return;
  busy_ = false;
  error_ = failure.value_or(QString());
  Q_EMIT changed();
  if (!failure) Q_EMIT finished();
}

}  // namespace ui
