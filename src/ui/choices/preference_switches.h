// The switches of one part of the room's settings.
#pragma once

#include "ui/forms/switch_table.h"

namespace ui {

class PreferenceSwitches : public SwitchTable {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(ui::PreferenceSwitches::Group group READ group WRITE setGroup NOTIFY changed FINAL)

 public:
  // The settings outside of a meeting say the same in words of their own.
  enum Group { Chat, Reactions, ChatInSettings, ReactionsInSettings, OthersShare, IShare };
  Q_ENUM(Group)

  Group group() const { return group_; }
  void setGroup(Group group);

 protected:
  void start() override;

 private:
  Group group_ = Chat;
};

// Whether a shared screen fills the whole window.
class SharedScreenSize : public PageModel {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(bool fullscreen READ isFullscreen WRITE setFullscreen NOTIFY changed FINAL)

 public:
  bool isFullscreen() const;
  void setFullscreen(bool on);

 protected:
  void start() override;
};

}  // namespace ui
