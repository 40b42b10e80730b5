// Who leads the meeting, and whether he may be gone: what only he could end would then stay on
// everybody's stage.
#pragma once

#include "kit/clock.h"
#include "kit/state/notifier.h"

namespace providers {

// Whoever has only lost his line for a moment finds everything as it was: after this time he is
// gone.
constexpr kit::Duration longestAbsence = std::chrono::seconds(15);

// Whether those who lead the meeting are gone, and with them the one whom the chat knows by this
// id.
class LeadersAreGone : public kit::Notifier<bool> {
 public:
  explicit LeadersAreGone(QString chatId) : chatId_(std::move(chatId)) {}

 protected:
  bool build() override;

 private:
  const QString chatId_;
  kit::Timer patience_;
};
extern const kit::Family<kit::NotifierProvider<LeadersAreGone>, QString> leadersAreGoneProvider;

// Whether the user leads. Nobody knows while he is on his way into the meeting or back, nor until
// the service has named the co-hosts: what he has in hand then is still his matter.
extern const kit::Provider<std::optional<bool>> leadsProvider;

}  // namespace providers
