// What the bar has no button for. A narrow window's bar has few buttons, so its menu has more.
#pragma once

#include <QtQml/qqmlregistration.h>

#include "bar_menu.h"
#include "providers/room_view/room_view.h"

namespace ui {

class MoreMenu : public BarMenu {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(bool compact MEMBER compact_ WRITE setCompact FINAL)

 public:
  void setCompact(bool compact);

 Q_SIGNALS:
  void reactionsWanted();
  void shareWanted();

 protected:
  void start() override;
  MenuList makeList() override;

 private:
  enum class Item {
    changeView,
    react,
    share,
    settings,
    invite,
    playVideo,
    whiteboard,
    meetingOptions,
    meetingInfo,
    record,
    line,
    rename,
    startMeeting
  };
  static QList<Item> itemsOf(bool compact);
  bool isOffered(Item item) const;
  void add(Item item, MenuList& list);
  void addPanel(providers::RoomPanel panel, const QString& text, const QString& icon,
                MenuList& list);
  void addWhiteboard(MenuList& list);
  void addRecording(MenuList& list);

  kit::Task<> changeCloudRecording(bool record) const;
  kit::Task<> startMeeting() const;
  kit::Task<> changeName() const;

  bool compact_ = false;
};

}  // namespace ui
