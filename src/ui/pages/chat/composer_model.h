// Where messages are written: the text with its mentions, the message that is answered or changed,
// files that are being sent.
#pragma once

#include <QObject>
#include <QQmlEngine>

#include "outgoing_files.h"
#include "providers/chat/chat_notifier.h"
#include "providers/chat/chat_people.h"
#include "providers/chat/mentions.h"
#include "ui/model/keyed_list_model.h"

namespace ui {

class ComposerModel : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("The panel has one")
  Q_PROPERTY(QString placeholder READ placeholder NOTIFY changed FINAL)
  // The message above the text: "reply", "edit" or nothing.
  Q_PROPERTY(QString about READ about NOTIFY changed FINAL)
  Q_PROPERTY(QString aboutTitle READ aboutTitle NOTIFY changed FINAL)
  Q_PROPERTY(QString aboutLine READ aboutLine NOTIFY changed FINAL)
  // {name, initials} of people who could be meant.
  Q_PROPERTY(QVariantList suggestions READ suggestions NOTIFY suggestionsChanged FINAL)
  Q_PROPERTY(QAbstractItemModel* uploads READ uploads CONSTANT FINAL)
  Q_PROPERTY(bool uploading READ uploading NOTIFY changed FINAL)

 public:
  using Message = providers::ChatState::Message;

  explicit ComposerModel(QObject* parent = nullptr);

  void setChat(std::shared_ptr<providers::ChatNotifier> chat) { chat_ = std::move(chat); }
  void setConversation(const std::optional<QString>& peer);
  std::function<QList<providers::ChatPerson>()> people;
  std::function<QString(const QString& chatId)> nameOf;

  QString placeholder() const;
  QString about() const;
  QString aboutTitle() const;
  QString aboutLine() const;
  const QVariantList& suggestions() const { return suggestions_; }
  QAbstractItemModel* uploads() { return &uploads_; }
  bool uploading() const { return uploads_.count() > 0; }
  // What goes out belongs to the chat, which this panel may have opened late.
  void showUploads(const QList<providers::ChatUpload>& uploads);

  void reply(const Message& message);
  void edit(const Message& message);

  // The field tells every change.
  Q_INVOKABLE void edited(const QString& text, int caret);
  // Whether the key is used up. Ends of the selection.
  Q_INVOKABLE bool press(int key, int modifiers, int start, int end);
  Q_INVOKABLE void send();
  Q_INVOKABLE void insert(const QString& text, int start, int end);
  Q_INVOKABLE void pickSuggestion(const QString& chatId);
  Q_INVOKABLE void endAbout();
  Q_INVOKABLE void attach(const QList<QUrl>& files);
  // False when the clipboard has only text.
  Q_INVOKABLE bool paste();

 Q_SIGNALS:
  void changed();
  void suggestionsChanged();
  // The field takes this text.
  void rewritten(const QString& text, int caret);
  void focusWanted();
  void sent();

 private:
  enum class About { nothing, reply, edit };
  struct Upload {
    int number;
    providers::ChatUpload file;
  };
  struct Query {
    qsizetype at;
    QString name;
  };

  void rewrite(const QString& text, qsizetype caret);
  void dropAbout();
  void keepUnsent() const;
  std::optional<Query> mentionBeingTyped() const;
  QList<providers::ChatPerson> suggested() const;
  void suggest();
  void takeUnsent();
  void upload(const ReadFiles& files);

  std::shared_ptr<providers::ChatNotifier> chat_;
  std::optional<QString> peer_;
  QString text_;
  qsizetype caret_ = 0;
  providers::MentionTargets mentions_;
  QVariantList suggestions_;
  About aboutKind_ = About::nothing;
  Message aboutMessage_;
  KeyedListModel<Upload> uploads_;
};

}  // namespace ui
