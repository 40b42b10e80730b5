#include "ui/model/form_model.h"

#include <QMetaProperty>

#include "core/errors/error_texts.h"
#include "ui/model/form_choice.h"

namespace ui {

QString FormModel::error() const {
  return error_ ? core::apiErrorText(l10n::texts(), error_) : refusals_.join(u'\n');
}

template <typename Field>
QList<Field*> FormModel::fields() const {
  QList<Field*> found;
  for (int i = 0; i < metaObject()->propertyCount(); ++i) {
    const auto property = metaObject()->property(i);
    if (property.metaType() == QMetaType::fromType<Field*>())
      found += property.read(this).template value<Field*>();
  }
  return found;
}

void FormModel::componentComplete() {
  for (auto* field : fields<FormField>())
    connect(field, &FormField::textChanged, this, &FormModel::edited);
  for (auto* choice : fields<FormChoice>())
    connect(choice, &FormChoice::valueChanged, this, &FormModel::edited);
  PageModel::componentComplete();
}

bool FormModel::unsaved() const {
  return !done_ && (std::ranges::any_of(fields<FormField>(), &FormField::edited) ||
                    std::ranges::any_of(fields<FormChoice>(), &FormChoice::edited));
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
  Q_EMIT edited();
  Q_EMIT changed();
  return true;
}

void FormModel::end(const std::exception_ptr& error) {
  busy_ = false;
  done_ = !error;
  if (error) refuse(error);
  Q_EMIT edited();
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
