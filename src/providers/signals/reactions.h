// Emoji that people send over the meeting. Each lives for a few seconds.
#pragma once

#include "kit/rate_limit.h"
#include "kit/state/notifier.h"
#include "kit/task.h"
#include "media/media_types.h"

namespace providers {

// The emoji one can react with. Others are neither sent nor shown.
const QStringList& reactionEmoji();

struct ReactionEvent {
  QString id;
  QString emoji;
  QString participantName;
  QString identity;  // of the sender; both are empty when nobody knows
  friend bool operator==(const ReactionEvent&, const ReactionEvent&) = default;
};

// The live ones, oldest first.
class ReactionsNotifier : public kit::Notifier<QList<ReactionEvent>> {
 public:
  // Shows it here and sends it to everybody; does neither while reactions are switched off, nor for
  // somebody who sends too many.
  void send(const QString& emoji);
  // A packet of the media room. The sender is null when he is not known.
  void receive(const media::event::DataReceived& packet, const media::Participant* sender);

 protected:
  QList<ReactionEvent> build() override { return {}; }

 private:
  // Whether it is shown.
  bool add(const QString& emoji, const media::Participant* sender);
  kit::Task<> expire(QString id);

  // Everybody in a large meeting may clap at once: then some of it is enough.
  kit::SenderLimit allowed_{{.burst = 6, .perSecond = 2}, {.burst = 30, .perSecond = 8}};
  int sequence_ = 0;
};

extern const kit::NotifierProvider<ReactionsNotifier> reactionsProvider;

// The newest live one of a participant, by his identity.
extern const kit::Family<kit::Provider<std::optional<ReactionEvent>>, QString> tileReactionProvider;

}  // namespace providers
