import QtQuick
import Palvora.Theme
import Palvora.Widgets

// One way to pay: {text, note, price, saving}.
AppListRow {
    id: row

    required property var modelData
    property bool ticked: false

    width: parent ? parent.width : implicitWidth
    text: modelData.text
    subtitle: modelData.note
    Accessible.role: Accessible.RadioButton
    Accessible.checkable: true
    Accessible.checked: ticked
    Accessible.description: modelData.note + ", " + modelData.price

    leading: Rectangle {
        implicitWidth: 18
        implicitHeight: 18
        radius: 9
        color: Theme.surface
        border.width: row.ticked ? 5.5 : 1.5
        border.color: row.ticked ? Theme.primary : Theme.borderStrong
    }
    trailing: Column {
        spacing: Theme.spaceXs

        AppText {
            anchors.right: parent.right
            text: row.modelData.price
            font.weight: Font.DemiBold
        }
        AppBadge {
            anchors.right: parent.right
            text: row.modelData.saving
            tone: AppBadge.Success
            visible: text !== ""
        }
    }
}
