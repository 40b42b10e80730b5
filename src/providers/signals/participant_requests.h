// Asking people to unmute or to start their camera, and being asked.
#pragma once

#include "kit/rate_limit.h"
#include "kit/state/news.h"
#include "kit/state/notifier.h"
#include "kit/task.h"
#include "media/media_types.h"

namespace providers {

enum class ParticipantRequestKind { unmute, startVideo };

struct ParticipantRequest {
  QString fromName;  // empty when nobody knows
  ParticipantRequestKind kind = ParticipantRequestKind::unmute;
  friend bool operator==(const ParticipantRequest&, const ParticipantRequest&) = default;
};

// The last request that came.
class ParticipantRequestsNotifier : public kit::Notifier<kit::News<ParticipantRequest>> {
 public:
  using Kind = ParticipantRequestKind;

  // These throw when the request could not be sent, and do nothing outside of a room.
  kit::Task<> askToUnmute(QString identity) { return ask(std::move(identity), Kind::unmute); }
  kit::Task<> askToStartVideo(QString identity) {
    return ask(std::move(identity), Kind::startVideo);
  }
  kit::Task<> askAllToStartVideo();

  // A packet of the media room. The sender is null when he is not known.
  void receive(const media::event::DataReceived& packet, const media::Participant* sender);

 protected:
  Value build() override { return {}; }

 private:
  kit::Task<> ask(QString identity, Kind kind);

  kit::SenderLimit allowed_{{.burst = 3, .perSecond = 0.2}, {.burst = 6, .perSecond = 0.5}};
};

extern const kit::NotifierProvider<ParticipantRequestsNotifier> participantRequestsProvider;

}  // namespace providers
