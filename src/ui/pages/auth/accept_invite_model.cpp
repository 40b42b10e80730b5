#include "accept_invite_model.h"

#include "account_rules.h"
#include "core/network/api_client.h"
#include "kit/tasks.h"

using namespace Qt::StringLiterals;

namespace ui {
namespace {

using Client = std::shared_ptr<core::ApiClient>;

kit::Task<kit::Json> invitationOf(Client client, QString token) {
  const kit::QueryItems query{{u"token"_s, token}};
  const auto answer = co_await client->get(u"/auth/invitation-info"_s, query);
  co_return answer.data;
}

// An invitation works once: when it has gone since the same was sent before, the account is there.
kit::Task<> accept(Client client, kit::Json request, core::LastSent<kit::Json> before) {
  if (before.last() == request) {
    const auto invitation = co_await invitationOf(client, request["token"].get<QString>());
    if (kit::boolMember(invitation, "valid") == false) co_return;
  }
  co_await before.track(request, client->post<QString>(u"/auth/accept-invite"_s, request));
}

}  // namespace

AcceptInviteModel::AcceptInviteModel()
    : userName_(rules::newUserName),
      password_(rules::newPassword),
      repeated_(rules::repeats(password_)) {}

void AcceptInviteModel::start() {
  if (token_.isEmpty()) return setStage(Invalid);
  kit::spawn(loadInvitation(), u"[session] reading an invitation"_s);
}

void AcceptInviteModel::setStage(Stage stage) {
  stage_ = stage;
  Q_EMIT changed();
}

kit::Task<> AcceptInviteModel::loadInvitation() {
  const auto open = life();
  const auto client = container().read(core::apiClientProvider);
  bool valid = false;
  QString email;
  try {
    const auto data = co_await invitationOf(client, token_);
    valid = kit::boolMember(data, "valid").value_or(false);
    if (const auto* address = kit::member(data, "email"); address && !address->is_null())
      email = address->is_string() ? address->get<QString>() : kit::toJsonText(*address);
  } catch (...) {
    // Whatever went wrong, the page says that the link is of no use.
  }
  if (!open) co_return;
  invitedEmail_ = email;
  setStage(valid ? Creating : Invalid);
}

void AcceptInviteModel::createAccount() {
  if (stage_ != Creating) return;
  submit({{&userName_, "username"}, {&password_, "password"}, &repeated_}, [this] {
    const kit::Json request{
        {"token", token_}, {"username", userName_.trimmed()}, {"password", password_.text()}};
    return accept(container().read(core::apiClientProvider), request, sent_);
  });
}

}  // namespace ui
