// Carries what is drawn here to the others in the media room. What may have been lost with the
// connection is sent again: operations that arrive twice do no harm.
#pragma once

#include <memory>

#include "kit/clock.h"
#include "kit/task.h"
#include "media/media_client.h"
#include "whiteboard/op.h"

namespace providers {

class InkChannel : public std::enable_shared_from_this<InkChannel> {
 public:
  explicit InkChannel(std::shared_ptr<kit::Clock> clock) : clock_(std::move(clock)) {}

  // None after leaving the room.
  void attach(std::shared_ptr<media::MediaRoom> room);
  // Packets name no board, and another one may have been opened meanwhile: what was drawn during an
  // outage, or may have been lost with it, is sent once the session tells of the same board, and
  // forgotten with another one.
  void connectionReturned() { isInDoubt_ = true; }
  void sameBoard();
  void anotherBoard();

  void commit(const whiteboard::WbOp& op);
  // Whether the others have all that was drawn here, as far as one can know.
  bool hasDelivered() const;
  // Previews and pointers, whose loss does not matter.
  void show(const kit::Json& packet);

 private:
  struct Sent {
    whiteboard::WbOp op;
    kit::Duration at;
    bool arrived = false;
  };
  using SentPtr = std::shared_ptr<Sent>;

  static kit::Task<> deliver(std::shared_ptr<InkChannel> self, SentPtr sent);
  void sendAgain();
  void forgetArrived();
  bool isSure() const;

  std::shared_ptr<kit::Clock> clock_;
  std::shared_ptr<media::MediaRoom> room_;
  bool isInDoubt_ = false;
  QList<SentPtr> recent_;
  kit::Timer retry_;
};

}  // namespace providers
