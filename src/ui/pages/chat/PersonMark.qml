import QtQuick
import Palvora.Theme
import Palvora.Widgets

// A person's initials in a soft square.
Rectangle {
    id: mark

    required property string initials
    property real size: 30
    property string iconName

    width: size
    height: size
    radius: size / 3
    color: Theme.field
    Accessible.ignored: true

    AppText {
        anchors.centerIn: parent
        visible: mark.iconName === ""
        text: mark.initials
        font.pixelSize: Math.round(mark.size * 0.38)
        font.weight: Font.DemiBold
        wrapMode: Text.NoWrap
    }
    Icon {
        anchors.centerIn: parent
        visible: name !== ""
        name: mark.iconName
        size: Math.round(mark.size * 0.6)
    }
}
