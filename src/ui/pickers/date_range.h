// Ranges of calendar days and the presets that people choose them by.
#pragma once

#include <optional>
#include <QDate>
#include <QObject>
#include <QQmlEngine>

namespace ui {

struct DateRange {
  Q_GADGET
  QML_VALUE_TYPE(dateRange)
  Q_PROPERTY(QDate start MEMBER start)
  Q_PROPERTY(QDate end MEMBER end)
  Q_PROPERTY(QString text READ text)  // "5 Mar – 9 Mar"
 public:
  QDate start;
  QDate end;  // the last day, included
  QString text() const;
  bool operator==(const DateRange&) const = default;
};

namespace AppDatePreset {
Q_NAMESPACE
QML_ELEMENT
enum Value { Today, Yesterday, Last7, Last30, ThisMonth, LastMonth, Next7, Next30, AllTime };
Q_ENUM_NS(Value)
}  // namespace AppDatePreset

// Nothing for AllTime.
std::optional<DateRange> resolveRange(AppDatePreset::Value preset, QDate today);
QString label(AppDatePreset::Value preset);

}  // namespace ui
