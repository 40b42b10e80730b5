#include "ui/theme/app_colors.h"

#include <QFont>
#include <QGuiApplication>
#include <QPalette>

#include "config/brand_config.h"

namespace ui {

QColor AppColors::primary() { return config::BrandConfig::current().primary; }
QColor AppColors::primaryLight() { return config::BrandConfig::current().primaryLight; }
QColor AppColors::primaryDark() { return config::BrandConfig::current().primaryDark; }
QColor AppColors::gradientStart() { return config::BrandConfig::current().gradientColors.first(); }
QColor AppColors::gradientEnd() { return config::BrandConfig::current().gradientColors.last(); }

quint32 AppColors::stableHash(QStringView text) {
  quint32 hash = 0x811C9DC5;
  for (const QChar c : text) hash = (hash ^ c.unicode()) * 0x01000193;
  return hash;
}

QColor AppColors::cameraOffColor(const QString& name) {
  const int hue = int(stableHash(name) % 24) * 15;
  return QColor::fromHslF(float(hue) / 360, 0.184f, 0.192f).toRgb();
}

bool isWideLayout(qreal windowWidth, qreal windowHeight) {
  return windowWidth >= 900 && qMin(windowWidth, windowHeight) >= 600;
}

void applyTheme(QGuiApplication& application) {
  // Inter has Latin and Cyrillic; the others stand in for the scripts it lacks. Their "UI" cuts
  // keep lines as low as Inter's.
  QFont font;
  font.setFamilies({QStringLiteral("Inter"), QStringLiteral("Noto Sans Arabic UI"),
                    QStringLiteral("Noto Sans Bengali UI"),
                    QStringLiteral("Noto Sans Devanagari UI"), QStringLiteral("Noto Sans"),
                    QStringLiteral("Noto Color Emoji")});
  font.setPixelSize(14);
  application.setFont(font);

  QPalette palette;
  const QColor ink = 0xFF1E293B;
  palette.setColor(QPalette::Window, 0xFFF8FAFC);
  palette.setColor(QPalette::WindowText, ink);
  palette.setColor(QPalette::Base, Qt::white);
  palette.setColor(QPalette::Text, ink);
  palette.setColor(QPalette::Button, 0xFFF1F5F9);
  palette.setColor(QPalette::ButtonText, ink);
  palette.setColor(QPalette::PlaceholderText, 0xFF94A3B8);
  palette.setColor(QPalette::Highlight, AppColors::primary());
  // Qt's own dialogs lay only a breath of the highlight behind it.
  palette.setColor(QPalette::HighlightedText, ink);
  palette.setColor(QPalette::Link, AppColors::primary());
  palette.setColor(QPalette::ToolTipBase, ink);
  palette.setColor(QPalette::ToolTipText, Qt::white);
  application.setPalette(palette);
}

}  // namespace ui
