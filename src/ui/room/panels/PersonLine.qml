import QtQuick
import Palvora.Theme
import Palvora.Widgets

// One person of a list: the initials, the name with a line below it, and what stands at the end.
FocusScope {
    id: line

    required property int index
    required property string initials
    required property string name
    property bool isPhone: false
    property string note
    property color noteColor: Theme.textSoft
    default property alias trailing: end.data
    // In some languages what stands at the end would leave nothing of the name.
    readonly property bool stacked: width > 0 && width - end.implicitWidth < 185

    width: parent ? parent.width : 0
    height: stacked ? 84 : 48
    // When it goes, the next one has the keyboard.
    onActiveFocusChanged: if (activeFocus) ListView.view.currentIndex = index
    Accessible.role: Accessible.ListItem
    Accessible.name: note === "" ? name : name + ", " + note

    UserAvatar {
        id: face
        anchors.left: parent.left
        anchors.leftMargin: Theme.spaceL
        y: 8
        radius: 16
        initials: line.initials
        backgroundColor: Theme.field
        foregroundColor: line.isPhone ? "transparent" : Theme.text

        Icon {
            anchors.centerIn: parent
            name: "phone-call"
            size: 16
            visible: line.isPhone
        }
    }
    Column {
        anchors.left: face.right
        anchors.leftMargin: Theme.spaceM
        anchors.right: line.stacked ? parent.right : end.left
        anchors.rightMargin: line.stacked ? Theme.spaceL : Theme.spaceS
        anchors.verticalCenter: face.verticalCenter

        AppText {
            width: parent.width
            text: line.name
            font.pixelSize: Theme.smallSize
            elide: Text.ElideRight
            wrapMode: Text.NoWrap
        }
        AppText {
            width: parent.width
            text: line.note
            visible: text !== ""
            color: line.noteColor
            font.pixelSize: Theme.tinySize
            elide: Text.ElideRight
            wrapMode: Text.NoWrap
        }
    }
    Row {
        id: end
        anchors.right: parent.right
        anchors.rightMargin: Theme.spaceM
        y: line.stacked ? 44 : Math.round((parent.height - height) / 2)
    }
}
