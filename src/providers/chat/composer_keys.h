// What the keys do where a message is written.
#pragma once

#include <QString>

namespace providers {

enum class ComposerKeyAction { sendMessage, insertNewline, passThrough };

// `modifierHeld`: Shift, Alt, Control or Meta.
ComposerKeyAction decideComposerKey(bool modifierHeld, int key);

// A text with its selection; without one the ends are -1.
struct EditingValue {
  QString text;
  qsizetype selectionStart = -1;
  qsizetype selectionEnd = -1;
  friend bool operator==(const EditingValue&, const EditingValue&) = default;
};

// Puts a text in the place of the selection, with the caret behind it.
EditingValue insertTextAt(const EditingValue& value, const QString& inserted);
inline EditingValue insertNewlineAt(const EditingValue& value) {
  return insertTextAt(value, QStringLiteral("\n"));
}

}  // namespace providers
