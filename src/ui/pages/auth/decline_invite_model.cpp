#include "decline_invite_model.h"

#include "core/network/api_client.h"
#include "kit/tasks.h"

using namespace Qt::StringLiterals;

namespace ui {

void DeclineInviteModel::setStage(Stage stage) {
  stage_ = stage;
  Q_EMIT changed();
}

void DeclineInviteModel::decline() {
  if (stage_ != Asking) return;
  if (token_.isEmpty()) return setStage(Failed);
  kit::spawn(run(), u"[session] declining an invitation"_s);
}

kit::Task<> DeclineInviteModel::run() {
  const auto open = life();
  setStage(Working);
  const auto client = container().read(core::apiClientProvider);
  const kit::QueryItems query{{u"token"_s, token_}};
  bool declined = false;
  try {
    co_await client->post<QString>(u"/auth/invitation-decline"_s, {}, query);
    declined = true;
  } catch (...) {
    // Every failure reads as a link that is no longer valid.
  }
  if (open) setStage(declined ? Done : Failed);
}

}  // namespace ui
