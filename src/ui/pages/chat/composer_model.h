// Where messages are written: shows the draft of one conversation, with the message that is
// answered or changed and the files that are on their way there.
#pragma once

#include <QObject>
#include <QQmlEngine>

#include "outgoing_files.h"
#include "providers/chat/chat_drafts.h"
#include "providers/chat/chat_notifier.h"
#include "providers/chat/chat_people.h"
#include "providers/chat/mentions.h"
#include "ui/model/keyed_list_model.h"

namespace ui {

class ComposerModel : public QObject {
  Q_OBJECT
  QML_ELEMENT
  // The other person's chat id, empty for everybody's conversation.
  Q_PROPERTY(QString conversation READ conversation NOTIFY changed FINAL)
  Q_PROPERTY(QString placeholder READ placeholder NOTIFY changed FINAL)
  // The message above the text: "reply", "edit" or nothing.
  Q_PROPERTY(QString about READ about NOTIFY changed FINAL)
  Q_PROPERTY(QString aboutTitle READ aboutTitle NOTIFY changed FINAL)
  Q_PROPERTY(QString aboutLine READ aboutLine NOTIFY changed FINAL)
  // {chatId, name, initials} of people who could be meant. The keys choose among them.
  Q_PROPERTY(QVariantList suggestions READ suggestions NOTIFY suggestionsChanged FINAL)
  Q_PROPERTY(int suggestion READ suggestion NOTIFY suggestionChanged FINAL)
  Q_PROPERTY(QAbstractItemModel* uploads READ uploads CONSTANT FINAL)
  Q_PROPERTY(bool uploading READ uploading NOTIFY changed FINAL)
  // What goes out with these files.
  Q_PROPERTY(QString caption READ caption NOTIFY changed FINAL)

 public:
  using Message = providers::ChatState::Message;

  explicit ComposerModel(QObject* parent = nullptr);

  void start(kit::Container& values, const QString& meetingId, const std::optional<QString>& peer);
  // For a question above the panel, which may go before its answer: both show the same draft.
  Q_INVOKABLE void open(const QString& meetingId, const QString& conversation);
  void setConversation(const std::optional<QString>& peer);
  std::function<QList<providers::ChatPerson>()> people;

  QString conversation() const { return peer_.value_or(QString()); }
  QString placeholder() const;
  QString about() const;
  QString aboutTitle() const;
  QString aboutLine() const;
  const QVariantList& suggestions() const { return suggestions_; }
  int suggestion() const { return suggestion_; }
  QAbstractItemModel* uploads() { return &uploads_; }
  bool uploading() const { return uploads_.count() > 0; }
  const QString& caption() const { return caption_; }
  // Files on their way come and go, and so do messages that a draft speaks of.
  void followChat();

  void reply(const Message& message);
  void edit(const Message& message);

  // The field tells every change, also of the word that is still put together at the caret.
  Q_INVOKABLE void edited(const QString& text, int caret, const QString& composed = {});
  // Whether the key is used up. Ends of the selection.
  Q_INVOKABLE bool press(int key, int modifiers, int start, int end);
  Q_INVOKABLE void send();
  Q_INVOKABLE void insert(const QString& text, int start, int end);
  Q_INVOKABLE void pickSuggestion(const QString& chatId);
  Q_INVOKABLE void endAbout();
  Q_INVOKABLE void attach(const QList<QUrl>& files);
  // Asks before anything is sent. False when the clipboard has only text.
  Q_INVOKABLE bool paste();
  Q_INVOKABLE bool pastesFiles() const;
  // Asks, too: files are also let go here on their way to another program.
  Q_INVOKABLE void drop(const QList<QUrl>& files);

 Q_SIGNALS:
  void changed();
  void suggestionsChanged();
  void suggestionChanged();
  // The field takes this text.
  void rewritten(const QString& text, int caret);
  void focusWanted();
  void sent();

 private:
  struct Upload {
    qint64 number;
    providers::ChatUpload file;
  };
  struct Query {
    qsizetype at;
    QString name;
  };

  // Of the other person.
  QString peerName() const { return providers::chatNameOf(*values_, meetingId_, *peer_); }
  void showDraft();
  void keepDraft(const providers::ChatDraft& draft);
  // Null without one.
  const Message& aboutMessage() const {
    return draft_.corrected ? draft_.corrected : draft_.replyTo;
  }
  void rewrite(const QString& text, qsizetype caret);
  std::optional<Query> mentionBeingTyped() const;
  QList<providers::ChatPerson> suggested() const;
  void suggest();
  void chooseSuggestion(int index);
  bool pressInSuggestions(int key);
  void showUploads();
  // False when there is nothing to ask about.
  bool offer(const ReadFiles& files);
  // Also when the panel has gone since.
  static void upload(kit::Container& values, const QString& meetingId, const ReadFiles& files,
                     const std::optional<QString>& peer);

  kit::Container* values_ = nullptr;
  QString meetingId_;
  std::shared_ptr<providers::ChatNotifier> chat_;
  kit::Subscription drafts_;
  std::optional<QString> peer_;
  providers::ChatDraft draft_;
  // What stands in the field.
  QString text_;
  qsizetype caret_ = 0;
  QString composed_;
  providers::MentionTargets mentions_;
  QVariantList suggestions_;
  int suggestion_ = 0;
  qsizetype closedAt_ = -1;  // the mention whose suggestions were sent away
  KeyedListModel<Upload> uploads_;
  QString caption_;
};

}  // namespace ui
