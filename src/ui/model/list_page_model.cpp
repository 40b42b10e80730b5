#include "ui/model/list_page_model.h"

#include "core/errors/error_texts.h"
#include "l10n/localization.h"
#include "providers/realtime/websocket_provider.h"

namespace ui {

QString ListPageModel::failure() const {
  return failed() ? core::apiErrorText(l10n::texts(), error_) : QString();
}

void ListPageModel::setSearch(const QString& text) {
  if (text == search_) return;
  search_ = text;
  refill();
}

void ListPageModel::reload() {
  awaitAnswer();
  if (invalidate_) invalidate_();
}

void ListPageModel::lookAgain() {
  if (state_ == State::Shown || state_ == State::Failed) readAgain();
}

void ListPageModel::refill() {
  if (fill_ && filled()) fill_();
  Q_EMIT changed();
}

bool ListPageModel::finds(std::initializer_list<QString> texts) const {
  const QString wanted = search_.trimmed();
  return std::ranges::any_of(
      texts, [&](const QString& text) { return text.contains(wanted, Qt::CaseInsensitive); });
}

void ListPageModel::take(bool hasData, bool isLoading, const std::exception_ptr& error) {
  const bool isNew = std::exchange(error_, error) != error;
  if (hasData) {
    if (isNew && error && filled() && isAwaited_) tellFailedReload(error);
    state_ = isLoading ? State::Reloading : State::Shown;
    fill_();
  } else if (isLoading) {
    // Another list is on its way: the old one stays until it is there.
    state_ = filled() ? State::Reloading : State::Loading;
  } else {
    state_ = State::Failed;
  }
  isAwaited_ &= isLoading;
  line_ = !failed() ? kit::Subscription()
                    : container().subscribe(
                          providers::webSocketNotifierProvider,
                          providers::withEachConnection([this] { lookAgainInSight(); }));
  Q_EMIT changed();
}

}  // namespace ui
