// The messages of one conversation as a list for the screen, the newest first. A change of the chat
// costs what it changes, not how long the list is; what a row shows is worked out when it is seen.
#pragma once

#include <QAbstractListModel>
#include <QQmlEngine>

#include "providers/chat/chat_state.h"

namespace ui {

// Which messages are shown.
struct MessageFilter {
  std::optional<QString> peer;  // none: the conversation of everybody
  bool everyPeer = false;       // all conversations in one
  bool bookmarksOnly = false;   // of all conversations
  bool events = false;          // people who come and go

  bool fits(const providers::ChatState& chat, const data::ChatMessageModel& message) const;
  friend bool operator==(const MessageFilter&, const MessageFilter&) = default;
};

// Coming and going, and a meeting's beginning and end.
bool isHiddenSystemEvent(const data::ChatMessageModel& message);

class MessageListModel : public QAbstractListModel {
  Q_OBJECT
  QML_ANONYMOUS
  Q_PROPERTY(int count READ count NOTIFY countChanged FINAL)

 public:
  using Message = providers::ChatState::Message;

  enum Role {
    Key = Qt::UserRole,
    IsEvent,
    Day,         // the line above the first message of a day
    OpensGroup,  // the first of several by one person within a minute
    Own,
    Direct,
    SenderName,
    Initials,
    Time,
    Body,  // for an event, what happened
    Line,  // all of it in one line, to be heard
    Deleted,
    Edited,
    Sending,
    NotSent,
    Quote,
    Attachments,
    Link,
    Stored,
    SeenCount,
    Bookmarked,
  };
  Q_ENUM(Role)

  explicit MessageListModel(QObject* parent = nullptr);

  // The lines between the days speak of today and yesterday.
  void setToday(QDate day);
  // Everything anew when the filter is another one, else what differs.
  void show(const providers::ChatState& chat, const MessageFilter& filter);

  int count() const { return static_cast<int>(messages_.size()); }
  int rowCount(const QModelIndex& parent = {}) const override;
  QVariant data(const QModelIndex& index, int role) const override;
  QHash<int, QByteArray> roleNames() const override;

  // Null when there is none.
  Message newest() const { return messages_.isEmpty() ? nullptr : messages_.last(); }
  Message find(const QString& key) const;
  const QList<Message>& messages() const { return messages_; }  // the oldest first
  // The others who have read it.
  QList<data::ChatReader> readersOf(const data::ChatMessageModel& message) const;

 Q_SIGNALS:
  void countChanged();

 private:
  void replaceAll();
  void applyChange(const providers::MessageLog& before);
  void rewrite(qsizetype first, QList<Message> was, const QList<Message>& is);
  QList<Message> shownIn(const providers::MessageLog& log, qsizetype first, qsizetype count) const;
  void touch(qsizetype first, qsizetype last, const QList<int>& roles = {});

  bool isOwn(const data::ChatMessageModel& message) const;
  bool opensGroup(qsizetype index) const;
  QString dayAbove(qsizetype index) const;

  providers::ChatState chat_;
  MessageFilter filter_;
  QList<Message> messages_;
  QDate today_ = QDate::currentDate();
};

}  // namespace ui
