// The waiting-room page: tells what is being waited for, and enters the meeting once it may.
#pragma once

#include <QtQml/qqmlregistration.h>

#include "ui/model/form_field.h"
#include "ui/model/page_model.h"

namespace providers {
struct WaitingRoomState;
}

namespace ui {

class WaitingRoomModel : public PageModel {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QString meetingId MEMBER meetingId_ FINAL)
  Q_PROPERTY(QString title READ title NOTIFY changed FINAL)
  Q_PROPERTY(QString text READ text NOTIFY changed FINAL)
  Q_PROPERTY(QString iconName READ iconName NOTIFY changed FINAL)
  // Something is still to come.
  Q_PROPERTY(bool waiting READ isWaiting NOTIFY changed FINAL)
  Q_PROPERTY(QString action READ action NOTIFY changed FINAL)
  // The action is to leave; else leaving may have a button of its own.
  Q_PROPERTY(bool leaves READ leaves NOTIFY changed FINAL)
  Q_PROPERTY(bool canLeaveBeside READ canLeaveBeside NOTIFY changed FINAL)
  Q_PROPERTY(bool asksHostToSignIn READ asksHostToSignIn NOTIFY changed FINAL)
  Q_PROPERTY(bool starting MEMBER starting_ NOTIFY changed FINAL)

 public:
  WaitingRoomModel();

  QString title() const { return shown(card().title); }
  QString text() const;
  QString iconName() const { return QString::fromLatin1(card().icon); }
  bool isWaiting() const { return card().waits; }
  QString action() const { return shown(card().action); }
  bool leaves() const;
  bool canLeaveBeside() const;
  bool asksHostToSignIn() const;

  Q_INVOKABLE void act() { (this->*card().act)(); }
  Q_INVOKABLE void leave();
  Q_INVOKABLE void signIn();

 protected:
  void start() override;

 private:
  struct Card {
    bool (*fits)(const providers::WaitingRoomState& state, bool mayStart);
    Message title;
    Message text;
    const char* icon;
    bool waits;
    Message action;
    void (WaitingRoomModel::*act)();
  };
  static const Card cards[];
  const Card& card() const;
  providers::WaitingRoomState state() const;

  void startAsHost();
  kit::Task<> startMeeting();
  void enter();
  void enterOnce();
  void tellBesideWindow();
  void go(const QString& location);

  QString meetingId_;
  bool entered_ = false;
  bool starting_ = false;
};

}  // namespace ui
