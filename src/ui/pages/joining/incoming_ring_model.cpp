#include "incoming_ring_model.h"

#include <QGuiApplication>

#include "core/utils/avatar_utils.h"
#include "kit/tasks.h"
#include "l10n/localization.h"
#include "providers/app/app_router.h"
#include "ui/widgets/progress_dialog.h"
#include "ui/widgets/toasts.h"

using namespace Qt::StringLiterals;

namespace ui {

void IncomingRingModel::start() {
  follow(providers::ringProvider, [this](const auto& ring) {
    ring_ = ring;
    Q_EMIT changed();
  });
  // The caller may have given up while this computer slept.
  connect(qGuiApp, &QGuiApplication::applicationStateChanged, this, [this](auto state) {
    if (state == Qt::ApplicationActive)
      kit::spawn(container().holder(providers::ringProvider)->revalidate(),
                 u"[ring] asking whether it still rings"_s);
  });
}

QString IncomingRingModel::initials() const {
  return ring_ ? core::initialsOf(ring_->callerName ? *ring_->callerName
                                                    : ring_->meetingTitle.value_or(QString()))
               : QString();
}

QString IncomingRingModel::title() const {
  const QString caller = ring_ ? ring_->callerName.value_or(QString()).trimmed() : QString();
  return !ring_ || ring_->isAutomatic() || caller.isEmpty() ? l10n::texts().ringMeetingStarting()
                                                            : l10n::texts().ringCallingYou(caller);
}

QString IncomingRingModel::meeting() const {
  return ring_ ? ring_->meetingTitle.value_or(QString()).trimmed() : QString();
}

void IncomingRingModel::accept() {
  if (ring_) kit::spawn(answer(), u"[ring] answering"_s);
}

void IncomingRingModel::setAsking(bool asking) {
  if (std::exchange(asking_, asking) != asking) Q_EMIT changed();
}

// It rings on until the user has agreed: the caller is told that he comes.
kit::Task<> IncomingRingModel::answer() {
  const auto open = life();
  const QString ringId = ring_->ringId;
  const auto rings = container().holder(providers::ringProvider);
  const auto question = providers::mayLeadAway(container());
  setAsking(!question.done());
  const bool comes = co_await question;
  if (!open) co_return;
  setAsking(false);
  if (!comes) co_return;
  // Below may be the door of another meeting.
  const auto progress = ProgressDialog::show();
  const bool accepted = co_await rings->accept(ringId);
  if (!accepted) showAppToast(l10n::texts().ringAcceptFailed());
}

void IncomingRingModel::decline() {
  if (ring_) container().holder(providers::ringProvider)->decline(ring_->ringId).detach();
}

}  // namespace ui
