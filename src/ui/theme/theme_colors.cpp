#include "ui/theme/theme_colors.h"

#include "ui/theme/app_colors.h"

namespace ui {
namespace {

QColor faded(QColor color, float alpha) {
  color.setAlphaF(alpha);
  return color;
}

}  // namespace

const ThemeColors& ThemeColors::light() {
  static const ThemeColors colors{
      .primary = AppColors::primary(),
      .primaryInk = 0xFFFFFFFF,
      .primaryHover = AppColors::primaryDark(),
      .primarySoft = faded(AppColors::primary(), 0.08f),
      .secondary = 0xFF7C3AED,
      .errorSoft = 0xFFFEF2F2,
      .errorText = 0xFFC81E1E,
      .success = 0xFF0A964E,
      .successSoft = 0xFFECFDF3,
      .warning = 0xFFB45309,
      .warningSoft = 0xFFFFF7E6,

      .page = 0xFFF8FAFC,
      .surface = 0xFFFFFFFF,
      .popup = 0xFFFFFFFF,
      .field = 0xFFF1F5F9,
      .hover = QColor::fromRgba(0x0A1E293B),
      .pressed = QColor::fromRgba(0x141E293B),
      .selected = faded(AppColors::primary(), 0.10f),
      .selectedInk = AppColors::primary(),
      .border = 0xFFE2E8F0,
      .borderStrong = 0xFFCBD5E1,
      .popupBorder = QColor::fromRgba(0x141E293B),

      .text = 0xFF1E293B,
      .textSoft = 0xFF5B6B82,
      .textHint = 0xFF5B6B82,
      .shadow = QColor::fromRgba(0x1A1E293B),
      .popupShadow = QColor::fromRgba(0x401E293B),
      .scrim = QColor::fromRgba(0x800F172A),
      .snack = 0xFF1E293B,

      .ownMessage = AppColors::primary(),
      .directMessage = 0xFFFFEDD5,
      .directInk = 0xFFC2410C,
  };
  return colors;
}

const ThemeColors& ThemeColors::dark() {
  static const ThemeColors colors{
      .primary = AppColors::primaryLight(),
      .primaryInk = 0xFF1E293B,
      .primaryHover = AppColors::primaryLight().lighter(112),
      .primarySoft = faded(AppColors::primaryLight(), 0.16f),
      .secondary = 0xFFA78BFA,
      .errorSoft = 0xFF3B1F2B,
      .errorText = 0xFFF87171,
      .success = 0xFF4ADE80,
      .successSoft = 0xFF14352F,
      .warning = 0xFFFBBF24,
      .warningSoft = 0xFF3A2F1F,

      .page = 0xFF0F172A,
      .surface = 0xFF1E293B,
      .popup = 0xFF273449,
      .field = 0xFF334155,
      .hover = QColor::fromRgba(0x14F8FAFC),
      .pressed = QColor::fromRgba(0x24F8FAFC),
      .selected = faded(AppColors::primaryLight(), 0.18f),
      .selectedInk = AppColors::primaryLight(),
      .border = 0xFF334155,
      .borderStrong = 0xFF475569,
      .popupBorder = QColor::fromRgba(0x1FF8FAFC),

      .text = 0xFFF8FAFC,
      .textSoft = 0xFF94A3B8,
      .textHint = 0xFFA3B1C5,
      .shadow = QColor::fromRgba(0x4D000000),
      .popupShadow = QColor::fromRgba(0x99000000),
      .scrim = QColor::fromRgba(0x99000000),
      .snack = 0xFF334155,

      .ownMessage = 0xFF0F5257,
      .directMessage = 0xFF2A2420,
      .directInk = 0xFFFB923C,
  };
  return colors;
}

}  // namespace ui
