// The page of an open meeting for QML: RoomPage decides, this shows it and asks its questions.
#pragma once

#include <QtQml/qqmlregistration.h>
#include <QQuickWindow>
#include <QUrl>

#include "kit/tasks.h"
#include "open_panels.h"
#include "platform/desktop/display_awake.h"
#include "platform/desktop/mini_window.h"
#include "providers/room_page/room_message.h"
#include "providers/room_page/room_page.h"
#include "talk_key.h"
#include "ui/model/page_model.h"
#include "ui/widgets/unsaved.h"

namespace ui {

class MeetingRoomModel : public PageModel, private providers::RoomScreen {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QString meetingId READ meetingId WRITE setMeetingId FINAL)
  // Becomes a small one while the user is busy with another program.
  Q_PROPERTY(QQuickWindow* window READ window WRITE setWindow FINAL)

  // What stands in place of the people; MessageKind None while there is a meeting to see.
  Q_PROPERTY(ui::MeetingRoomModel::MessageKind messageKind READ messageKind NOTIFY changed FINAL)
  Q_PROPERTY(QString messageTitle READ messageTitle NOTIFY changed FINAL)
  Q_PROPERTY(QString messageText READ messageText NOTIFY changed FINAL)
  Q_PROPERTY(bool canRejoin READ canRejoin NOTIFY changed FINAL)
  Q_PROPERTY(bool canLeave READ canLeave NOTIFY changed FINAL)

  Q_PROPERTY(QString elapsed READ elapsed NOTIFY changed FINAL)
  Q_PROPERTY(QString endingText READ endingText NOTIFY changed FINAL)  // in the last minute
  Q_PROPERTY(bool onAir READ isOnAir NOTIFY changed FINAL)
  // Leaving asks first.
  Q_PROPERTY(bool leaveHasMenu READ leaveHasMenu NOTIFY changed FINAL)

  Q_PROPERTY(bool wide READ isWide NOTIFY changed FINAL)
  Q_PROPERTY(bool mini READ isMini NOTIFY changed FINAL)
  Q_PROPERTY(int pageIndex READ pageIndex NOTIFY changed FINAL)
  Q_PROPERTY(int pageCount READ pageCount NOTIFY changed FINAL)
  Q_PROPERTY(QAbstractListModel* panels READ panels CONSTANT FINAL)
  Q_PROPERTY(QAbstractListModel* sheets READ sheets CONSTANT FINAL)

 public:
  using Kind = providers::RoomMessage::Kind;
  enum MessageKind {
    None = static_cast<int>(Kind::none),
    Joining = static_cast<int>(Kind::joining),
    Ended = static_cast<int>(Kind::ended),
    Offline = static_cast<int>(Kind::offline),
    Reconnecting = static_cast<int>(Kind::reconnecting),
    Lost = static_cast<int>(Kind::lost),
  };
  Q_ENUM(MessageKind)

  ~MeetingRoomModel() override;

  QString meetingId() const { return meetingId_; }
  void setMeetingId(const QString& meetingId);
  QQuickWindow* window() const { return window_; }
  void setWindow(QQuickWindow* window);

  MessageKind messageKind() const { return static_cast<MessageKind>(message_.kind); }
  const QString& messageTitle() const { return message_.title; }
  const QString& messageText() const { return message_.text; }
  bool canRejoin() const { return message_.canRejoin; }
  bool canLeave() const { return message_.canLeave; }
  QString elapsed() const { return page_ ? page_->elapsed() : QString(); }
  QString endingText() const;
  bool isOnAir() const { return page_ && page_->pushToTalk.isOnAir(); }
  bool leaveHasMenu() const;
  bool isLive() const;
  bool isWide() const { return view_.wide; }
  bool isMini() const { return mini_; }
  int pageIndex() const { return view_.pageIndex; }
  int pageCount() const { return view_.pageCount; }
  QAbstractListModel* panels() { return panels_.docked(); }
  QAbstractListModel* sheets() { return panels_.sheet(); }

  // With places for so many panels beside the stage.
  Q_INVOKABLE void resized(bool wide, int places);
  Q_INVOKABLE void leave();
  Q_INVOKABLE void back();
  Q_INVOKABLE void rejoin();
  Q_INVOKABLE void closePanel(int panel);
  Q_INVOKABLE void setInSight(int panel, bool inSight);
  Q_INVOKABLE void exitMini();
  // Also from the small window, without taking the keyboard from the program that has it.
  Q_INVOKABLE void openChat();
  // Answers leaveMenuWanted(). Closing the menu without a choice is an answer, too.
  Q_INVOKABLE void leaveAlone() { answer(providers::HostLeaveAction::leaveMeeting); }
  Q_INVOKABLE void endForAll() { answer(providers::HostLeaveAction::endMeeting); }
  Q_INVOKABLE void stay() { answer(std::nullopt); }

  Q_INVOKABLE static QUrl part(const QString& name) { return partOfProgram(name); }

 Q_SIGNALS:
  void leaveMenuWanted();

 protected:
  void start() override;
  void languageChanged() override { refresh(); }

 private:
  using LeaveAnswer = std::optional<providers::HostLeaveAction>;

  void refresh() override;
  void showToast(const QString& text, std::chrono::milliseconds time) override;
  void queueToast(const QString& text, std::chrono::milliseconds time,
                  const QString& toCopy) override;
  void showNotice(providers::RoomNotice notice) override;
  void reviewNotices() override;
  void showMessage(const QString& title, const QString& text) override;
  kit::Task<LeaveAnswer> chooseHostLeave() override;
  kit::Task<bool> confirmLeave() override;
  kit::Task<bool> confirmUnsavedBoard() override;
  kit::Task<std::optional<bool>> confirmTakeover(QString text) override;
  kit::Task<std::optional<QString>> askPasscode() override;
  bool closeCover() override;
  kit::Task<> leaveMiniWindow() override;

  void open();
  void followChat();
  void enterMini();
  void makeRoom();
  int countMiniTiles() const;
  void answer(LeaveAnswer action);

  QString meetingId_;
  providers::RoomView view_;
  bool wasLive_ = false;
  providers::RoomMessage message_;
  bool mini_ = false;
  QPointer<QQuickWindow> window_;
  std::unique_ptr<platform::MiniWindow> miniWindow_;
  OpenPanels panels_;
  std::optional<kit::Completer<LeaveAnswer>> leaveAnswer_;
  std::optional<platform::DisplayAwake> awake_;
  std::unique_ptr<providers::RoomPage> page_;
  std::unique_ptr<TalkKey> talkKey_;
  std::vector<kit::Subscription> chat_;
  Unsaved unsentChat_{Unsaved::theWindow};
};

}  // namespace ui
