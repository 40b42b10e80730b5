#include "ui/invite/account_invitation_model.h"

#include "core/utils/email_validation.h"
#include "data/repositories/admin_repository.h"
#include "ui/widgets/toasts.h"

using namespace Qt::StringLiterals;

namespace ui {

namespace {

using InvitationTexts = l10n::AppLocalizations;
using Admin = std::shared_ptr<data::AdminRepository>;

// What was sent before may hold although no answer told so: it is enough, or it is taken back.
kit::Task<> inviteOnce(Admin admin, AccountInvitation wanted,
                       core::LastSent<AccountInvitation> tries) {
  if (const auto before = tries.last()) {
    const auto invitations = co_await admin->listInvitations();
    for (const auto& one : invitations) {
      const auto is = [&](const char* member, const QString& text) {
        return kit::textMember(one, member).value_or(QString()).toLower() == text.toLower();
      };
      if (!is("email", before->email) || !is("name", before->name) || !is("status", u"PENDING"_s))
        continue;
      if (wanted == *before) co_return;
      co_await admin->revokeInvitation(kit::integerMember(one, "id").value_or(0));
    }
  }
  co_await tries.track(wanted, admin->inviteUser(wanted.name, wanted.email));
}

}  // namespace

AccountInvitationModel::AccountInvitationModel()
    : name_([this](const QString& text) -> Message {
        if (!text.trimmed().isEmpty()) return nullptr;
        return toHost_ ? &InvitationTexts::hosts_nameRequired
                       : &InvitationTexts::adminFieldRequired;
      }),
      email_([this](const QString& text) -> Message {
        if (core::isValidEmail(text)) return nullptr;
        return text.trimmed().isEmpty() && !toHost_ ? &InvitationTexts::adminFieldRequired
                                                    : &InvitationTexts::hosts_emailRequired;
      }) {}

void AccountInvitationModel::send() {
  const QString email = email_.trimmed();
  submit(
      {{&name_, "name"}, {&email_, "email"}},
      [this, email] {
        return inviteOnce(container().read(data::adminRepositoryProvider), {name_.trimmed(), email},
                          tries_);
      },
      [toHost = toHost_, email] {
        const auto texts = l10n::texts();
        showAppToast(toHost ? texts.hosts_invitationSent(email) : texts.adminInviteSent(email));
      });
}

}  // namespace ui
