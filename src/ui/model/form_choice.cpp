#include "ui/model/form_choice.h"

namespace ui {

void FormChoice::setValue(const QVariant& value) {
  QVariant given = value;
  if (!given.convert(value_.metaType())) return;
  given_ = given;
  sent_ = false;
  take(given);
}

void FormChoice::choose(QVariant value) {
  if (!held_) return take(std::move(value));
  // The control shows again what is on its way.
  if (value != value_) Q_EMIT valueChanged();
}

void FormChoice::take(QVariant value) {
  if (!value.convert(value_.metaType()) || value == value_) return;
  value_ = value;
  Q_EMIT valueChanged();
}

}  // namespace ui
