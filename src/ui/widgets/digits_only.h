// What a field for a number takes: digits, from whatever keyboard, as the usual ones.
#pragma once

#include <algorithm>

#include <QQmlEngine>
#include <QValidator>

#include "kit/text.h"

namespace ui {

class DigitsOnly : public QValidator {
  Q_OBJECT
  QML_ELEMENT
 public:
  using QValidator::QValidator;
  State validate(QString& text, int&) const override {
    text = kit::usualDigits(text);
    const auto isDigit = [](QChar c) { return c >= u'0' && c <= u'9'; };
    return std::ranges::all_of(text, isDigit) ? Acceptable : Invalid;
  }
};

}  // namespace ui
