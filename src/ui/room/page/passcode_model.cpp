#include "passcode_model.h"

#include "data/repositories/livekit_repository.h"
#include "kit/tasks.h"
#include "l10n/localization.h"

using namespace Qt::StringLiterals;

namespace ui {

QString PasscodeModel::errorText() const {
  const auto texts = l10n::texts();
  switch (problem_) {
    case Problem::missing:
      return texts.meeting_passwordRequired();
    case Problem::incorrect:
      return texts.meeting_passwordIncorrect();
    case Problem::lockedOut:
      return texts.meeting_passwordLockedOut();
    case Problem::none:
      break;
  }
  return {};
}

void PasscodeModel::submit(const QString& passcode) {
  if (busy_) return;
  busy_ = !passcode.trimmed().isEmpty();
  problem_ = busy_ ? Problem::none : Problem::missing;
  Q_EMIT changed();
  if (busy_) kit::spawn(check(passcode.trimmed()), u"[room] checking the passcode"_s);
}

kit::Task<> PasscodeModel::check(QString passcode) {
  const auto open = life();
  const auto repository = container().read(data::liveKitRepositoryProvider);
  const auto [result, right] = co_await repository->verifyPasscode(meetingId_, passcode);
  if (!open) co_return;
  if (result == data::PasscodeCheck::ok) co_return Q_EMIT accepted(right);
  busy_ = false;
  problem_ = result == data::PasscodeCheck::lockedOut ? Problem::lockedOut : Problem::incorrect;
  Q_EMIT changed();
}

}  // namespace ui
