// The brand's colours and the rule for wide windows, for C++ and, as `AppColors`, for QML.
#pragma once

#include <QColor>
#include <QObject>
#include <QQmlEngine>

class QGuiApplication;

namespace ui {

class AppColors : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_SINGLETON
  Q_PROPERTY(QColor primary READ primary CONSTANT FINAL)
  Q_PROPERTY(QColor primaryLight READ primaryLight CONSTANT FINAL)
  Q_PROPERTY(QColor primaryDark READ primaryDark CONSTANT FINAL)
  // From top to bottom, slightly tilted.
  Q_PROPERTY(QColor gradientStart READ gradientStart CONSTANT FINAL)
  Q_PROPERTY(QColor gradientEnd READ gradientEnd CONSTANT FINAL)
 public:
  static QColor primary();
  static QColor primaryLight();
  static QColor primaryDark();
  static QColor gradientStart();
  static QColor gradientEnd();

  // A calm dark colour for a person without video: one name always has the same one.
  Q_INVOKABLE static QColor cameraOffColor(const QString& name);

  // 32-bit FNV-1a over the UTF-16 code units.
  static quint32 stableHash(QStringView text);
};

// The one switch between the wide and the narrow form of every screen.
bool isWideLayout(qreal windowWidth, qreal windowHeight);

// Font and palette of the application; call it once, before the first window.
void applyTheme(QGuiApplication& application);

}  // namespace ui
