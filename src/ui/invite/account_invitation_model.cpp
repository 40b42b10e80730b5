#include "ui/invite/account_invitation_model.h"

#include "core/utils/email_validation.h"
#include "data/repositories/admin_repository.h"
#include "ui/widgets/toasts.h"

namespace ui {

using InvitationTexts = l10n::AppLocalizations;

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
        return container().read(data::adminRepositoryProvider)->inviteUser(name_.trimmed(), email);
      },
      [toHost = toHost_, email] {
        const auto texts = l10n::texts();
        showAppToast(toHost ? texts.hosts_invitationSent(email) : texts.adminInviteSent(email));
      });
}

}  // namespace ui
