#include "ui/model/form_model.h"

#include "core/errors/error_texts.h"

namespace ui {

QString FormModel::error() const {
  return error_ ? core::apiErrorText(l10n::texts(), error_) : refusals_.join(u'\n');
}

bool FormModel::begin(std::initializer_list<Part> parts) {
  if (busy_ || done_) return false;
  QList<FormField*> fields;
  for (const auto& part : parts) fields += part.field;
  if (!checkAll(fields)) return false;
  parts_ = parts;
  busy_ = true;
  error_ = nullptr;
  refusals_.clear();
  Q_EMIT changed();
  return true;
}

void FormModel::end(const std::exception_ptr& error) {
  busy_ = false;
  done_ = !error;
  if (error) refuse(error);
  Q_EMIT changed();
  if (done_) Q_EMIT finished();
}

void FormModel::refuse(const std::exception_ptr& error) {
  auto refusals = core::fieldErrors(error);
  if (refusals.isEmpty()) error_ = error;
  FormField* first = nullptr;
  for (const auto& part : parts_) {
    const QString refusal = refusals.take(QString::fromLatin1(part.name));
    if (refusal.isEmpty()) continue;
    part.field->refuse(refusal);
    if (!first) first = part.field;
  }
  refusals_ = refusals.values();
  if (first) Q_EMIT first->focusWanted();
}

}  // namespace ui
