// How what people write is shown. Their texts are never read as markup.
#pragma once

#include <QColor>
#include <QDate>
#include <QObject>
#include <QQmlEngine>

#include "data/models/chat.h"

namespace ui {

// In the program's language.
QString clockTime(const std::optional<kit::Instant>& time);
QString dayText(QDate day, QDate today);
QString eventText(const data::ChatMessageModel& message);
// One line in place of a message: its text, else what it has with it.
QString lineOf(const data::ChatMessageModel& message);
QString quotedLine(const data::ChatReplyPreview& quote);

// Where the emoji of a text are: start and length of each run. Only a font of their own puts
// together what belongs together, such as a hand with its skin tone.
QList<std::pair<qsizetype, qsizetype>> emojiRuns(const QString& text);
inline const QString emojiFont = QStringLiteral("Noto Color Emoji");

// The first web address of a text, empty when there is none.
QString firstLink(const QString& text);

class MessageText : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_SINGLETON
 public:
  // The text with its mentions and links set off, for a rich text item. A mention of `myChatId`
  // stands out more. Of an endless text, its beginning.
  Q_INVOKABLE static QString rich(const QString& whole, const QString& myChatId,
                                  const QColor& accent, const QColor& ink);
  Q_INVOKABLE static void openLink(const QString& link);
};

}  // namespace ui
