#include "ui/model/form_model.h"

#include "core/errors/error_texts.h"

namespace ui {

QString FormModel::error() const {
  return error_ ? core::apiErrorText(l10n::texts(), error_) : QString();
}

bool FormModel::begin(std::initializer_list<Part> parts) {
  if (busy_ || finished_) return false;
  QList<FormField*> fields;
  for (const auto& part : parts) fields += part.field;
  if (!checkAll(fields)) return false;
  parts_ = parts;
  busy_ = true;
  error_ = nullptr;
  Q_EMIT changed();
  return true;
}

void FormModel::end(const std::exception_ptr& error) {
  busy_ = false;
  finished_ = !error;
  if (error && !refuseFields(error)) error_ = error;
  Q_EMIT changed();
  if (finished_) Q_EMIT finished();
}

bool FormModel::refuseFields(const std::exception_ptr& error) {
  auto refusals = core::fieldErrors(error);
  const bool any = !refusals.isEmpty();
  FormField* first = nullptr;
  for (const auto& part : parts_) {
    const QString refusal = refusals.take(QString::fromLatin1(part.name));
    if (refusal.isEmpty()) continue;
    part.field->refuse(refusal);
    if (!first) first = part.field;
  }
  if (first) Q_EMIT first->focusWanted();
  return any && refusals.isEmpty();
}

}  // namespace ui
