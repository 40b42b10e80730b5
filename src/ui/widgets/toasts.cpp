#include "ui/widgets/toasts.h"

#include "l10n/localization.h"

namespace ui {

Toasts& Toasts::instance() {
  static Toasts toasts;
  return toasts;
}

Toasts* Toasts::create(QQmlEngine*, QJSEngine*) {
  QJSEngine::setObjectOwnership(&instance(), QJSEngine::CppOwnership);
  return &instance();
}

Toasts::Toasts() {
  timer_.setSingleShot(true);
  connect(&timer_, &QTimer::timeout, this, &Toasts::ended);
}

void Toasts::show(const QString& message, int milliseconds, Action action) {
  if (suppressed) return;
  if (action.run)
    interrupted_.reset();
  else if (isVisible() && action_.run)
    interrupted_ = Offer{message_, action_, timer_.remainingTime()};
  message_ = message;
  action_ = std::move(action);
  offset_ = bottomOffset;
  timer_.start(milliseconds);
  Q_EMIT changed();
}

void showSavedToast(const QString& path) { showAppToast(l10n::texts().common_savedAs(path), 8000); }

void Toasts::ended() {
  if (const auto offer = std::exchange(interrupted_, std::nullopt); offer && !suppressed)
    return show(offer->message, offer->milliseconds, offer->action);
  Q_EMIT changed();
}

void Toasts::act() {
  const auto run = action_.run;
  hide();
  if (run) run();
}

void Toasts::hide() {
  interrupted_.reset();
  if (!timer_.isActive()) return;
  timer_.stop();
  Q_EMIT changed();
}

}  // namespace ui
