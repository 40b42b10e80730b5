// A call into a meeting that rings here: shown until it is answered, taken back or over.
#pragma once

#include "core/network/api_client.h"
#include "kit/state/notifier.h"
#include "services/realtime/stomp_frame.h"
#include "services/sounds/ringtone_service.h"

namespace providers {

struct IncomingRing {
  QString ringId;
  QString publicJoinId;
  kit::Instant expiresAt;
  std::optional<QString> meetingTitle;
  std::optional<QString> callerName;
  std::optional<QString> kind;

  // None when the message does not say which ring it is or where it leads.
  static std::optional<IncomingRing> tryParse(const kit::Json& message, kit::Instant now);
  // Sent because a meeting begins, not by a person.
  bool isAutomatic() const { return kind && kind->startsWith(u"AUTO"); }
  friend bool operator==(const IncomingRing&, const IncomingRing&) = default;
};

class RingNotifier : public kit::Notifier<std::optional<IncomingRing>> {
 public:
  // Whether the ring was accepted and the user is on the way to the meeting: ask mayLeadAway()
  // before. One that could not be accepted rings on while the caller waits.
  kit::Task<bool> accept(QString ringId);
  kit::Task<> decline(QString ringId);
  // Ends a ring that is over without our having heard of it.
  kit::Task<> revalidate();

 protected:
  std::optional<IncomingRing> build() override;

 private:
  void sync();
  QString callee() const;
  void onFrame(const services::StompFrame& frame);
  void take(IncomingRing ring);
  void present(IncomingRing ring);
  void turnAway(const IncomingRing& ring);
  void clear();
  bool goesOnThere(const QSet<QString>& meetingIds);
  kit::Task<> ringAgain(IncomingRing ring);
  kit::Task<bool> isOver(QString ringId);
  void clearIf(const QString& ringId);
  kit::Task<> postDecline(QString ringId, bool busy);

  std::shared_ptr<core::ApiClient> client_;
  std::shared_ptr<services::RingtoneService> ringtone_;
  QString userId_;  // whose rings are heard
  // The last one that ended here or was turned away: the service may tell of it again.
  std::optional<IncomingRing> over_;
  int accepted_ = 0;           // so many calls
  int followed_ = 0;           // the number of the last one that leads on
  kit::Completer<> answered_;  // by the service: the last one
  kit::Generation cancels_;    // one may arrive while the service is asked whether it still rings
  kit::Subscription queue_;
  kit::Timer expiry_;
};

// Lives for the whole run.
extern const kit::NotifierProvider<RingNotifier> ringProvider;

}  // namespace providers
