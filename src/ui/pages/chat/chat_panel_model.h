// The chat beside the stage: its conversations, who may write, and what can be done with a message.
#pragma once

#include "composer_model.h"
#include "l10n/app_localizations.h"
#include "message_list_model.h"
#include "providers/chat/chat_people.h"
#include "ui/model/errand.h"
#include "ui/model/page_model.h"

namespace ui {

class ChatPanelModel : public PageModel {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QString meetingId MEMBER meetingId_ FINAL REQUIRED)
  // The other person of a direct conversation, empty for everybody's.
  Q_PROPERTY(QString peer READ peer WRITE select NOTIFY changed FINAL)
  // An open panel can be out of sight: behind another page, or while the window is small.
  Q_PROPERTY(bool inSight READ isInSight WRITE setInSight NOTIFY changed FINAL)

  Q_PROPERTY(QAbstractItemModel* messages READ messages CONSTANT FINAL)
  Q_PROPERTY(ui::ComposerModel* composer READ composer CONSTANT FINAL)
  // {chatId, name, label, initials, unread}; the first is everybody's.
  Q_PROPERTY(QAbstractItemModel* conversations READ conversations CONSTANT FINAL)
  Q_PROPERTY(QString conversationName READ conversationName NOTIFY changed FINAL)
  Q_PROPERTY(bool canStartConversation READ canStartConversation NOTIFY changed FINAL)

  Q_PROPERTY(bool bookmarksOnly READ bookmarksOnly NOTIFY changed FINAL)
  Q_PROPERTY(QString emptyText READ emptyText NOTIFY changed FINAL)
  Q_PROPERTY(bool loadFailed READ loadFailed NOTIFY changed FINAL)
  // There may be older messages, and they are not on their way.
  Q_PROPERTY(bool hasOlder READ hasOlder NOTIFY changed FINAL)
  Q_PROPERTY(bool offline READ offline NOTIFY changed FINAL)
  // Why nothing can be written here; empty when it can.
  Q_PROPERTY(QString blockedNote READ blockedNote NOTIFY changed FINAL)
  // That the person one writes to has left; somebody of the same name may be here.
  Q_PROPERTY(QString absentNote READ absentNote NOTIFY changed FINAL)
  Q_PROPERTY(bool leads READ leads NOTIFY changed FINAL)
  Q_PROPERTY(QString myChatId READ myChatId NOTIFY changed FINAL)
  // {id, title, by, line} of the message pinned last; undefined without one.
  Q_PROPERTY(QVariant pinned READ pinned NOTIFY changed FINAL)
  // Messages have come below what is being read.
  Q_PROPERTY(bool hasNewBelow READ hasNewBelow NOTIFY changed FINAL)

 public:
  ChatPanelModel();
  ~ChatPanelModel() override;

  const QString& peer() const { return peer_; }
  bool isInSight() const { return inSight_; }
  void setInSight(bool inSight);
  QAbstractItemModel* messages() { return &messages_; }
  ComposerModel* composer() { return &composer_; }
  QAbstractItemModel* conversations() { return &conversations_; }
  QString conversationName() const;
  bool canStartConversation() const { return rules_.mayStartConversation(); }
  bool bookmarksOnly() const { return filter_.bookmarksOnly; }
  QString emptyText() const;
  bool loadFailed() const;
  bool hasOlder() const;
  bool offline() const { return offline_; }
  QString blockedNote() const;
  QString absentNote() const;
  bool leads() const { return rules_.leads; }
  QString myChatId() const;
  QVariant pinned() const;
  bool hasNewBelow() const { return hasNewBelow_; }

  Q_INVOKABLE void select(const QString& chatId);
  // People to start a conversation with whose name has this in it: {chatId, name, initials, meant}.
  // Enter takes the one who is meant, if any.
  Q_INVOKABLE QVariantList people(const QString& search) const;

  // The panel's menu, and what its entries do.
  Q_INVOKABLE QVariantList menu() const;
  Q_INVOKABLE void choose(const QString& entry);
  Q_INVOKABLE void leaveBookmarks();

  // The same for a message, by its key.
  Q_INVOKABLE QVariantList messageMenu(const QString& key) const;
  Q_INVOKABLE void act(const QString& key, const QString& entry);
  Q_INVOKABLE QStringList readersOf(const QString& key) const;
  Q_INVOKABLE void unpin(qint64 id) { pin(id, false); }

  // The end of the list came in sight or went out of it.
  Q_INVOKABLE void setAtEnd(bool atEnd);
  Q_INVOKABLE void loadOlder();
  Q_INVOKABLE void reload();

 Q_SIGNALS:
  void endWanted();
  // Somebody else has written in the conversation that is open.
  void messageCame(const QString& text);
  // A conversation was opened, or somebody has written there: its tab may be out of sight.
  void tabWanted(int index);

 protected:
  void start() override;
  void languageChanged() override;

 private:
  struct Conversation {
    QString chatId;
    QString name;
    int unread = 0;
  };
  using Message = MessageListModel::Message;

  std::optional<QString> openPeer() const;
  void followMeeting();
  void takeChat(const providers::ChatState* before, const providers::ChatState& now);
  void refresh();
  void showMessages();
  void listConversations();
  void showTab(const QString& chatId);
  // Whether the user reads the open conversation here. Bookmarks stand in its place, and he may
  // have gone on with another device.
  bool isReadable() const;
  void tellReadable();
  void reportRead();
  void takeRoom(const providers::RoomState& room);
  QList<providers::ChatPerson> everybody() const;
  QString nameOf(const QString& chatId) const;

  void setPermission(const QString& permission);
  void saveChat();
  void confirmDelete(const Message& message);
  void pin(std::int64_t id, bool pinned);
  // Runs the task and shows the text when it fails.
  void attempt(kit::Task<> task, QString (l10n::AppLocalizations::*failure)() const);

  QString meetingId_;
  QString peer_;
  std::shared_ptr<providers::ChatNotifier> chat_;
  MessageListModel messages_;
  MessageFilter filter_;
  ComposerModel composer_;
  KeyedListModel<Conversation> conversations_;
  providers::ChatRules rules_;
  QStringList roomFacts_;
  QList<providers::ChatPerson> inRoom_;
  Errand save_{*this};
  bool offline_ = false;
  bool inSight_ = true;
  bool atEnd_ = true;
  bool hasNewBelow_ = false;
};

}  // namespace ui
