// Hands that somebody missed: the service tells of a hand once and keeps no list. Its owner tells
// it to whoever comes later or comes back, over the media room, where programs that know nothing of
// it pass it over.
#pragma once

#include "kit/latest.h"
#include "providers/devices/room_companion.h"

namespace providers {

class HandNews : public RoomCompanion, public std::enable_shared_from_this<HandNews> {
 public:
  explicit HandNews(kit::Ref ref);
  void start();

  kit::Task<> entered() override;
  void happened(const media::RoomEvent& event) override;
  void receive(const media::event::DataReceived& packet);

 private:
  struct Hand {
    QString identity;
    bool isRaised = false;
  };

  kit::Task<> tell(QStringList to);  // nobody stands for all

  kit::Ref ref_;
  kit::Latest<Hand> hands_;
  std::optional<kit::Duration> lowered_;  // when the local hand went down
};

extern const kit::Provider<std::shared_ptr<HandNews>> handNewsProvider;

}  // namespace providers
