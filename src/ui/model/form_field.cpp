#include "ui/model/form_field.h"

namespace ui {

FormField::FormField(Rule rule, Filter filter)
    : rule_(std::move(rule)), filter_(std::move(filter)) {
  connect(&l10n::Localization::instance(), &l10n::Localization::changed, this,
          &FormField::errorChanged);
}

void FormField::setText(const QString& text) {
  given_ = filter_ ? filter_(text) : text;
  sent_ = false;
  take(text);
}

void FormField::type(const QString& text) {
  if (!held_) return take(text);
  // The control shows again what is on its way.
  if (text != text_) Q_EMIT textChanged();
}

void FormField::take(const QString& text) {
  const QString kept = filter_ ? filter_(text) : text;
  // The control shows more than was kept: it hears of it even when the kept text is the old one.
  const bool changed = kept != text_ || kept != text;
  if (kept != text_) setError(nullptr);
  text_ = kept;
  if (changed) Q_EMIT textChanged();
}

bool FormField::check() {
  setError(rule_(text_));
  return !error_;
}

void FormField::refuse(const QString& refusal) {
  refuse([refusal] { return refusal; });
}

void FormField::refuse(std::function<QString()> refusal) {
  setError(nullptr);
  refusal_ = std::move(refusal);
  Q_EMIT errorChanged();
}

void FormField::setError(Message error) {
  if (error == error_ && !refusal_) return;
  error_ = error;
  refusal_ = nullptr;
  Q_EMIT errorChanged();
}

FormField::Rule required(Message otherwise) {
  return
      [otherwise](const QString& text) { return text.trimmed().isEmpty() ? otherwise : nullptr; };
}

bool checkAll(const QList<FormField*>& fields) {
  FormField* wrong = nullptr;
  for (auto* field : fields)
    if (!field->check() && !wrong) wrong = field;
  if (wrong) Q_EMIT wrong->focusWanted();
  return !wrong;
}

}  // namespace ui
