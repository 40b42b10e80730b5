// People named inside a message travel as "@[Ana](u:17)" and are shown as "@Ana".
#pragma once

#include <QRegularExpression>
#include <QStringList>

namespace providers {

// Group 1 is the name, group 2 the chat id: "u:" for an account, "g:" for a guest.
const QRegularExpression& mentionMarkup();

QString mentionsToDisplay(const QString& text);

// A name as it can stand in a mention: there, a square bracket would end it.
QString mentionName(const QString& name);

// Whom a text names, each once.
QStringList mentionedChatIds(const QString& text);

// The people picked while a text is written. The text holds "@Ana" and the markup comes when it is
// sent; each mention remembers whom it means, for two people may have one name.
class MentionTargets {
 public:
  // The text was edited, and the caret is behind the edit.
  void follow(const QString& text, qsizetype caret);
  // The present text names somebody at this place.
  void add(qsizetype at, const QString& name, const QString& chatId);
  void clear() { *this = {}; }

  // Mentions typed by hand mean the person of that name who was picked last.
  QString toMarkup() const;
  // The text to edit, with its mentions remembered in place of all earlier ones.
  QString fromMarkup(const QString& content);

 private:
  struct Target {
    QString name;
    QString chatId;
  };
  struct Mention {
    qsizetype at;
    Target target;
  };
  const Target* meantAt(qsizetype at) const;

  QString text_;
  QList<Mention> mentions_;
  QList<Target> picked_;  // the latest first
};

}  // namespace providers
