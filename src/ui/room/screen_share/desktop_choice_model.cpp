#include "desktop_choice_model.h"

#include "kit/tasks.h"
#include "screen_choice.h"
#include "services/media/media_client_provider.h"
#include "share_errors.h"

namespace ui {

DesktopChoiceModel::~DesktopChoiceModel() {
  if (open_) open_->giveUp();
}

void DesktopChoiceModel::ask() {
  if (!open_) question().detach();
}

kit::Task<> DesktopChoiceModel::question() {
  const auto open = life();
  const auto chooser = container().read(services::mediaClientProvider)->screenChooser();
  open_ = chooser;
  problem_.clear();
  Q_EMIT changed();
  std::optional<media::ScreenSource> chosen;
  QString problem;
  try {
    chosen = co_await chooser->ask();
  } catch (const std::exception&) {
    problem = shareErrorText(std::current_exception());
  }
  if (!open) co_return;
  open_.reset();
  problem_ = problem;
  Q_EMIT changed();
  if (!problem.isEmpty()) co_return;
  Q_EMIT answered(chosen ? QVariant::fromValue(ScreenChoice{*chosen, {}}) : QVariant());
}

}  // namespace ui
