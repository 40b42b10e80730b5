// Chooses what is received: everybody's sound, every shared screen, and the cameras that are shown.
#pragma once

#include <map>
#include <optional>
#include <set>

#include <QMap>
#include <QSize>

#include "kit/clock.h"
#include "providers/devices/room_companion.h"
#include "services/media/livekit_service.h"

namespace providers {

class RemoteSubscriptions final : public RoomCompanion {
 public:
  explicit RemoteSubscriptions(kit::Ref ref);

  // Whose cameras are to be seen: the participants' sids, and how large each is shown in pixels of
  // the screen. With an empty size the best picture comes. Call it as often as you like.
  using Shown = QMap<QString, QSize>;
  void updateVideoSubscriptions(Shown participants);
  // The same for the recording on this device.
  void updateRecorded(Shown participants);

  kit::Task<> connected(std::shared_ptr<media::MediaRoom> room) override;
  void happened(const media::RoomEvent& event) override;
  void ended() override;

 private:
  void changeWish(Shown& wish, Shown participants);
  Shown wanted() const;
  void follow();
  void apply();
  std::optional<QSize> sizeOf(const media::Participant& participant,
                              const media::Publication& one) const;
  void show(media::MediaRoom& room, const QString& sid, std::optional<QSize> size);
  void rename(const QString& formerSid, const QString& identity);
  void lookAfter();

  std::shared_ptr<kit::Clock> clock_;
  std::shared_ptr<services::LiveKitService> service_;
  Shown onStage_;
  Shown recorded_;
  Shown shown_;
  std::map<QString, std::optional<QSize>> told_;  // to the room, about tracks that are received
  std::set<QString> missing_;  // wanted at the last look, and not there
  kit::Timer pause_;
  bool pausing_ = false;
  kit::Timer timer_;
};

extern const kit::Provider<std::shared_ptr<RemoteSubscriptions>> remoteSubscriptionsProvider;

}  // namespace providers
