// The times of a day, in minutes since midnight: every quarter of an hour and the chosen one, or
// what was typed.
#pragma once

#include "ui/pickers/choices.h"

namespace ui {

class ClockChoices : public Choices {
  Q_OBJECT
  QML_ELEMENT
 public:
  explicit ClockChoices(QObject* parent = nullptr);

 protected:
  QString textOf(const QVariant& minutes) const override;
  QList<Choice> found(const QString& query) const override;
};

// What somebody can mean by "9", "930", "9:30 pm" or "21.30", the likeliest first. Where the day
// has two halves and none is named, that is the one in which people work.
QList<int> timesMeantBy(const QString& typed);

}  // namespace ui
