#include "providers/chat/composer_keys.h"

namespace providers {

ComposerKeyAction decideComposerKey(bool modifierHeld, int key) {
  if (key != Qt::Key_Return && key != Qt::Key_Enter) return ComposerKeyAction::passThrough;
  return modifierHeld ? ComposerKeyAction::insertNewline : ComposerKeyAction::sendMessage;
}

EditingValue insertTextAt(const EditingValue& value, const QString& inserted) {
  const auto place = [&](qsizetype at) { return at < 0 ? value.text.size() : at; };
  const auto start = place(value.selectionStart);
  QString text = value.text;
  text.replace(start, place(value.selectionEnd) - start, inserted);
  return {text, start + inserted.size(), start + inserted.size()};
}

}  // namespace providers
