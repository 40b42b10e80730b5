import QtQuick
import Palvora.Theme

Rectangle {
    property ThemeColors colors: Theme

    implicitHeight: 1
    color: colors.border
}
