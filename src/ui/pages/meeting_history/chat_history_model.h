// The stored chat of a meeting that is over, to read.
#pragma once

#include "data/models/chat.h"
#include "ui/model/errand.h"
#include "ui/model/list_page_model.h"
#include "ui/pages/chat/message_list_model.h"

namespace ui {

class ChatHistoryModel : public ListPageModel {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QString meetingId MEMBER meetingId_ FINAL)
  Q_PROPERTY(QString title MEMBER title_ FINAL)
  // Numbers; whatever else stands for none.
  Q_PROPERTY(QVariant sessionId MEMBER sessionId_ FINAL)
  Q_PROPERTY(QVariant breakoutRoomId MEMBER breakoutRoomId_ FINAL)
  Q_PROPERTY(QString myChatId READ myChatId NOTIFY changed FINAL)
  Q_PROPERTY(bool exporting READ exporting NOTIFY changed FINAL)

 public:
  QAbstractListModel* rows() override { return &messages_; }
  QString myChatId() const;
  bool exporting() const { return export_.isRunning(); }

  // What somebody wrote, by the message's key; empty where there is nothing to copy.
  Q_INVOKABLE QString textOf(const QString& key) const;
  Q_INVOKABLE void copy(const QString& key);
  Q_INVOKABLE void exportChat();

 protected:
  void start() override;

 private:
  void fill(const QList<data::ChatMessageModel>& all);

  QString meetingId_;
  QString title_;
  QVariant sessionId_;
  QVariant breakoutRoomId_;
  MessageListModel messages_;
  Errand export_{*this};
};

}  // namespace ui
