// Who helps the host in the present meeting.
#pragma once

#include <QSet>

#include "kit/json.h"
#include "kit/state/notifier.h"

namespace providers {

// Whom an event of the participants topic is about, as the media room knows him; empty when it does
// not say.
QString participantIdentity(const kit::Json& eventData, const QString& meetingId);

// The identities of the co-hosts.
class CoHostNotifier : public kit::Notifier<QSet<QString>> {
 public:
  struct RoleChange {
    QString identity;
    bool isCoHost = false;
  };

  void grant(const QString& identity);
  void revoke(const QString& identity);
  void clear() { setState({}); }
  // Follows a changed role and tells what it was; none when the event names nobody or no role.
  std::optional<RoleChange> apply(const kit::Json& eventData, const QString& meetingId);

 protected:
  QSet<QString> build() override { return {}; }
};

extern const kit::NotifierProvider<CoHostNotifier> coHostProvider;
// Whether the service has told since the meeting was last joined if the user is one.
extern const kit::Cell<bool> coHostsAreKnownProvider;

}  // namespace providers
