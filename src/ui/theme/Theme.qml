pragma Singleton
import QtQuick
import Palvora.Theme

// The application's look: the light colours are Theme's own (`Theme.surface`), the dark ones are
// `Theme.dark`. Sizes are logical pixels.
ThemeColors {
    isDark: false

    primary: AppColors.primary
    primaryInk: "#FFFFFF"
    primaryHover: AppColors.primaryDark
    primarySoft: Qt.alpha(AppColors.primary, 0.08)
    secondary: "#7C3AED"
    error: "#EF4444"
    errorSoft: "#FEF2F2"
    success: "#0A964E"
    successSoft: "#ECFDF3"
    warning: "#B45309"
    warningSoft: "#FFF7E6"

    page: "#F8FAFC"
    surface: "#FFFFFF"
    field: "#F1F5F9"
    hover: "#0A1E293B"
    border: "#E2E8F0"
    borderStrong: "#CBD5E1"

    text: "#1E293B"
    textSoft: "#64748B"
    textHint: "#94A3B8"
    shadow: "#0C1E293B"
    snack: "#1E293B"

    readonly property ThemeColors dark: ThemeColors {
        isDark: true

        primary: AppColors.primaryLight
        primaryInk: "#1E293B"
        primaryHover: Qt.lighter(AppColors.primaryLight, 1.12)
        primarySoft: Qt.alpha(AppColors.primaryLight, 0.16)
        secondary: "#A78BFA"
        error: "#EF4444"
        errorSoft: "#3B1F2B"
        success: "#4ADE80"
        successSoft: "#14352F"
        warning: "#FBBF24"
        warningSoft: "#3A2F1F"

        page: "#0F172A"
        surface: "#1E293B"
        field: "#334155"
        hover: "#14F8FAFC"
        border: "#334155"
        borderStrong: "#475569"

        text: "#F8FAFC"
        textSoft: "#94A3B8"
        textHint: "#94A3B8"
        shadow: "#4D000000"
        snack: "#1E293B"
    }

    // Type
    readonly property string fontFamily: Application.font.family
    readonly property int captionSize: 12
    readonly property int smallSize: 13
    readonly property int bodySize: 14
    readonly property int labelSize: 16
    readonly property int titleSize: 18
    readonly property int headingSize: 22
    readonly property int displaySize: 28
    readonly property real lineHeight: 1.5

    // Space between things, and the rounding of their corners
    readonly property int spaceXs: 4
    readonly property int spaceS: 8
    readonly property int spaceM: 12
    readonly property int spaceL: 16
    readonly property int spaceXl: 24
    readonly property int spaceXxl: 32
    readonly property int radiusS: 4
    readonly property int radius: 8
    readonly property int radiusCard: 12
    readonly property int radiusDialog: 16
    readonly property int radiusSheet: 20
    readonly property int controlHeight: 44

    // Movement, in milliseconds
    readonly property int quick: 100
    readonly property int normal: 160
    readonly property int slow: 240

    // The switch between the wide and the narrow form of every screen:
    // Theme.isWide(Window.width, Window.height)
    function isWide(width: real, height: real): bool {
        return width >= 900 && Math.min(width, height) >= 600;
    }
}
