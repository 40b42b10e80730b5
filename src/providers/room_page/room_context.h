// What the parts of one open room page share.
#pragma once

#include <memory>

#include "data/models/meeting.h"
#include "kit/state/notifier.h"
#include "providers/joining/join_values.h"
#include "providers/room_page/room_screen.h"
#include "providers/room_session/room_state.h"
#include "services/realtime/websocket_service.h"

namespace providers {

class RoomContext {
 public:
  RoomContext(kit::Container& values, RoomScreen& screen, QString meetingId)
      : values(values), screen(screen), meetingId(std::move(meetingId)) {}

  kit::Container& values;
  RoomScreen& screen;
  const QString meetingId;

  // Tells a coroutine whether the page is still open: take it before the first await and ask it
  // after each one. Nothing of the page may be touched once it is closed.
  class Life {
   public:
    explicit operator bool() const { return !mark_.expired(); }

   private:
    friend class RoomContext;
    explicit Life(std::weak_ptr<int> mark) : mark_(std::move(mark)) {}
    std::weak_ptr<int> mark_;
  };
  Life life() const { return Life(mark_); }
  bool isOpen() const { return mark_ != nullptr; }
  void close() { mark_.reset(); }

  RoomState room() const;
  std::optional<data::MeetingModel> meeting() const;  // once it is loaded
  JoinValues entered() const;
  bool isSignedIn() const;

  // The host as the service named him at the door. A co-host is none.
  bool isHost() const;
  bool isMeetingStarted() const;
  // Whether an event is about the local user, also while he is lost to the room.
  bool isMe(const QString& identity) const { return me == identity; }
  std::optional<QString> me;        // as the room has called him last
  std::optional<QString> wantedAt;  // where a link or a call leads that came meanwhile

  // Tells a notice whether this device has not been turned on since.
  std::function<bool()> untilOn(media::TrackSource source) const;

  std::optional<QString> chatToken() const;
  // How the realtime channel is opened for this meeting; does nothing while it is up or coming.
  kit::Task<> openChannel() const;

  // What the meeting is called here; empty while nobody knows.
  QString knownTitle() const;
  QString title() const;

  // What a notice does when it is pressed. It tells why it did not work, as long as the page is
  // open.
  void perform(kit::Task<> work, const QString& failed);

  // Leads away from the room without a way back.
  void go(const QString& location) const;
  // Marks the meeting as left and goes where he is wanted, or else where he came from.
  void exit() const;
  void markLeft() const;

 private:
  std::shared_ptr<int> mark_ = std::make_shared<int>();
};

}  // namespace providers
