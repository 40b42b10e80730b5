// The menu of one person of the meeting. It is worked out when it is asked for: a tile that nobody
// touches costs nothing.
#pragma once

#include <QQmlEngine>
#include <QVariantList>

#include "providers/devices/device_button.h"
#include "providers/room_session/room_state.h"
#include "ui/model/page_model.h"
#include "ui/room/participant_menu/participant_actions.h"

namespace ui {

class ParticipantMenuModel : public PageModel {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QString meetingId MEMBER meetingId_ FINAL)
  Q_PROPERTY(QString identity MEMBER identity_ FINAL)
  // With microphone and camera; the list of people has buttons of its own for these.
  Q_PROPERTY(bool includeMediaItems MEMBER includeMediaItems_ FINAL)

 public:
  enum Action {
    ToggleMic,
    ToggleCamera,
    ToggleBlur,
    VideoEffects,
    EditProfilePicture,
    Rename,
    TogglePin,
    ToggleHideSelfView,
    Chat,
    ToggleTargetMic,
    ToggleTargetCamera,
    MakeCoHost,
    RevokeCoHost,
    AllowLocalRecording,
    RevokeLocalRecording,
    Kick
  };
  Q_ENUM(Action)

  // For AnchoredMenu; empty when the person has left.
  Q_INVOKABLE QVariantList entries() const;
  Q_INVOKABLE void choose(int action);

 Q_SIGNALS:
  void profilePictureWanted();
  void left();

 protected:
  void start() override;

 private:
  class Rows;
  // The user's own entries and those for others, each as it stands now.
  void addOwn(Rows& rows) const;
  void addOthers(Rows& rows, const providers::RoomState& room,
                 const media::Participant& person) const;
  void act(Action action, const media::Participant& person);

  // Whether the entry said that it turns something off. Others may have done so meanwhile.
  bool saidOn(Action action, bool isOn) const { return said_.value(action, isOn); }

  providers::DeviceButton own(media::TrackSource source) const;
  bool isPinned() const;
  bool isBlurred() const;
  bool isCoHost(const media::Participant& person) const;
  bool mayRename() const;
  bool mayChatWith(const QString& chatId) const;

  QString meetingId_;
  QString identity_;
  bool includeMediaItems_ = true;
  mutable QMap<int, bool> said_;  // by the entries that were made last
};

}  // namespace ui
