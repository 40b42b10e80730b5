#include "ui/theme/app_colors.h"

#include <QFont>
#include <QGuiApplication>
#include <QPalette>
#include <QQuickStyle>

#include "config/brand_config.h"
#include "ui/theme/theme.h"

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
  QQuickStyle::setStyle(QStringLiteral("Basic"));  // of menus in the browser view

  // Inter has Latin and Cyrillic; the others stand in for the scripts it lacks. Their "UI" cuts
  // keep lines as low as Inter's.
  QFont font;
  font.setFamilies({QStringLiteral("Inter"), QStringLiteral("Noto Sans Arabic UI"),
                    QStringLiteral("Noto Sans Bengali UI"),
                    QStringLiteral("Noto Sans Devanagari UI"), QStringLiteral("Noto Sans"),
                    QStringLiteral("Noto Color Emoji")});
  font.setPixelSize(14);
  application.setFont(font);

  const ThemeColors& colors = ThemeColors::light();
  // Every shade comes from these two: a dark desktop's own would show.
  QPalette palette(colors.field, colors.page);
  palette.setColor(QPalette::WindowText, colors.text);
  palette.setColor(QPalette::Base, colors.surface);
  palette.setColor(QPalette::Text, colors.text);
  palette.setColor(QPalette::ButtonText, colors.text);
  for (const auto role : {QPalette::Text, QPalette::ButtonText})
    palette.setColor(QPalette::Disabled, role, colors.textHint);
  palette.setColor(QPalette::PlaceholderText, colors.textHint);
  palette.setColor(QPalette::Highlight, colors.primary);
  palette.setColor(QPalette::HighlightedText, colors.primaryInk);
  palette.setColor(QPalette::Link, colors.primary);
  palette.setColor(QPalette::ToolTipBase, colors.snack);
  palette.setColor(QPalette::ToolTipText, Theme::colorInk());
  application.setPalette(palette);
}

}  // namespace ui
