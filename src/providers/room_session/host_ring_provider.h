// Ringing the invitees who are not in the meeting yet, for its host.
#pragma once

#include <QMap>

#include "core/network/api_client.h"
#include "kit/state/notifier.h"
#include "kit/tasks.h"
#include "services/realtime/stomp_frame.h"

namespace providers {

struct RingCandidate {
  QString canonicalId;
  std::optional<QString> displayName;
  bool ringable = false;
  QString reason = QStringLiteral("RINGABLE");  // "GUEST", "OPTED_OUT", "RINGING", …

  static RingCandidate fromJson(const kit::Json& json);
  friend bool operator==(const RingCandidate&, const RingCandidate&) = default;
};

struct RingHostState {
  QList<RingCandidate> candidates;
  // By canonical id: "RINGING", then "ACCEPTED", "DECLINED", "BUSY" or "TIMEOUT".
  QMap<QString, QString> states;
  bool loading = false;
  friend bool operator==(const RingHostState&, const RingHostState&) = default;
};

// Nothing here throws: what fails is logged, and the list stays as it was.
class RingHostNotifier : public kit::Notifier<RingHostState> {
 public:
  explicit RingHostNotifier(QString meetingId) : meetingId_(std::move(meetingId)) {}

  kit::Task<> ring(QString canonicalId);
  kit::Task<> ringAll();
  kit::Task<> refresh();

 protected:
  RingHostState build() override;

 private:
  void sync();
  void askAgain();
  void lookTwice(kit::Duration pause);
  void onStatus(const services::StompFrame& frame);
  kit::Task<> begin();
  kit::Task<> post(kit::Json body, QString target);
  void mark(const QString& canonicalId, const QString& ringState);

  const QString meetingId_;
  std::shared_ptr<core::ApiClient> client_;
  std::vector<kit::Subscription> topics_;
  kit::Timer nextLook_;
  kit::Generation loads_;
};

// By meeting.
extern const kit::Family<kit::NotifierProvider<RingHostNotifier>, QString> ringHostProvider;

}  // namespace providers
