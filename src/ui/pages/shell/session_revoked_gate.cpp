#include "session_revoked_gate.h"

#include "core/session_flags.h"
#include "providers/account/auth_notifier.h"
#include "providers/app/sign_out.h"
#include "ui/widgets/modals.h"

using namespace Qt::StringLiterals;

namespace ui {
namespace {

const QString endedDialog =
    u"qrc:/qt-project.org/imports/Palvora/Pages/Shell/SessionEndedDialog.qml"_s;

}  // namespace

void SessionRevokedGate::start() {
  // Also a session that ended before there was a page to say it on.
  follow(core::sessionRevokedProvider, [this](bool revoked) {
    if (revoked && !showing_)
      kit::spawn(showSessionEndedDialog(), u"[session] ending the session"_s);
  });
}

kit::Task<> SessionRevokedGate::showSessionEndedDialog() {
  showing_ = true;
  const auto open = life();
  auto& state = container();
  const auto reason = state.read(core::sessionEndedReasonProvider);
  const QVariantMap texts{
      {u"accountDisabled"_s, reason == core::SessionEndedReason::accountDisabled},
      {u"accountDeleted"_s, reason == core::SessionEndedReason::accountDeleted},
      {u"tokenUnusable"_s, reason == core::SessionEndedReason::tokenUnusable}};
  co_await kit::arrival(Modals::instance().show(endedDialog, texts, false, ModalOwner::Program));
  if (!open) co_return;
  co_await providers::signOut(state, providers::presentMeeting(state));
  if (!open) co_return;
  showing_ = false;
  // Whatever waited for this goes on from there.
  state.set(core::sessionRevokedProvider, false);
}

}  // namespace ui
