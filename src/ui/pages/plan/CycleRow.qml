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

    leading: RadioDot { ticked: row.ticked }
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
