// Says who has written while the chat is closed, and what the service did not take.
#pragma once

#include "kit/rate_limit.h"
#include "providers/room_page/room_part.h"

namespace data {
struct ChatMessageModel;
}

namespace providers {

struct ChatLoss;

class ChatNotices : public RoomPart {
 public:
  explicit ChatNotices(RoomContext& context) : RoomPart(context) {}

  void start();

 private:
  void tellLoss(const ChatLoss& loss);
  void announce(data::ChatMessageModel message);

  kit::RateLimit notified_{{.burst = 10, .perSecond = 1}};
};

// A message in one short line.
QString messagePreview(const data::ChatMessageModel& message);
// "Ana: see you tomorrow", "Ana · Message privately: Photo".
QString chatNotice(const data::ChatMessageModel& message);

}  // namespace providers
