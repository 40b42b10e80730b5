import QtQuick
import Palvora.Theme
import Palvora.Widgets

// The title of a page in the home shell, with its buttons at the end.
Item {
    id: heading

    required property string title
    default property alias tools: end.data

    width: parent ? parent.width : 0
    height: 38

    AppText {
        anchors.left: parent.left
        anchors.right: end.left
        anchors.verticalCenter: parent.verticalCenter
        text: heading.title
        font.pixelSize: Theme.headingSize
        font.weight: Font.DemiBold
        wrapMode: Text.NoWrap
        elide: Text.ElideRight
        Accessible.role: Accessible.Heading
        Accessible.name: text
    }
    Row {
        id: end
        anchors.right: parent.right
        anchors.verticalCenter: parent.verticalCenter
        spacing: Theme.spaceS
    }
}
