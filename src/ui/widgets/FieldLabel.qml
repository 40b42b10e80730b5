import QtQuick
import Palvora.Texts
import Palvora.Theme

// Stands above a field, with a small picture if it has one.
AppText {
    id: label

    property string iconName

    visible: text !== ""
    font.weight: Font.Medium
    bottomPadding: Theme.spaceSign
    // Paddings do not turn round with the layout by themselves.
    leftPadding: iconName !== "" && !Texts.rightToLeft ? 26 : 0
    rightPadding: iconName !== "" && Texts.rightToLeft ? 26 : 0
    Accessible.ignored: true

    Icon {
        anchors.left: parent.left
        name: label.iconName
        size: 18
        color: Theme.textSoft
        visible: name !== ""
    }
}
