#include "ui/model/form_choice.h"

namespace ui {

void FormChoice::setValue(const QVariant& value) {
  choose(value);
  given_ = value_;
}

void FormChoice::choose(QVariant value) {
  if (!value.convert(value_.metaType()) || value == value_) return;
  value_ = value;
  Q_EMIT valueChanged();
}

}  // namespace ui
