#include "ui/invite/inviting.h"

#include "core/errors/api_exception.h"
#include "core/errors/trouble.h"
#include "providers/account/auth_notifier.h"
#include "providers/meetings/meeting_actions.h"

namespace ui {
namespace {

// By the account and the meeting.
const kit::Family<kit::Cell<QStringList>, QString, QString> uninvitedProvider{
    "uninvited", QStringList(), kit::Keep::always};

}  // namespace

kit::Cell<QStringList> uninvited(const kit::state::Reader& values, const QString& meetingUuid) {
  return uninvitedProvider(values.read(providers::accountIdProvider), meetingUuid);
}

kit::Task<> invite(kit::Container& values, QString account, QStringList emails,
                   QString meetingUuid) {
  try {
    if (values.read(providers::accountIdProvider) != account)
      throw core::ApiException(core::textOf(core::Trouble::signedOut));
    const auto actions = values.read(providers::meetingActionsProvider);
    co_await actions->sendInvitations(emails, meetingUuid);
  } catch (...) {
    values.set(uninvitedProvider(account, meetingUuid), emails);
    throw;
  }
}

}  // namespace ui
