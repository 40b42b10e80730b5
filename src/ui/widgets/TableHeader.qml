import QtQuick
import Palvora.Theme

// The titles of a table's columns; pressing one sorts by it.
Rectangle {
    id: head

    required property TableMeasures measures
    required property string sortBy
    required property bool descending

    signal chosen(TableColumn column)

    color: Theme.field
    radius: Theme.radius

    Row {
        x: head.measures.margin
        width: parent.width - 2 * x
        height: parent.height
        spacing: head.measures.gap

        Repeater {
            model: head.measures.shown

            Pressable {
                id: title

                required property TableColumn modelData
                required property int index
                readonly property bool sorted: modelData.sortable && head.sortBy === modelData.sortRole

                width: head.measures.widths[index]
                height: parent.height
                text: modelData.title
                interactive: modelData.sortable
                radius: Theme.radiusS
                ringGap: -2
                Accessible.role: Accessible.ColumnHeader
                Accessible.ignored: text === ""
                onClicked: if (interactive) head.chosen(modelData)

                contentItem: Item {
                    AppText {
                        id: label
                        anchors.left: parent.left
                        width: Math.min(implicitWidth, parent.width - (arrow.visible ? arrow.width + 4 : 0))
                        height: parent.height
                        text: title.text
                        color: title.sorted || title.hovered ? Theme.text : Theme.textSoft
                        font.pixelSize: Theme.smallSize
                        font.weight: Font.DemiBold
                        wrapMode: Text.WordWrap
                        maximumLineCount: 2
                        elide: Text.ElideRight
                    }
                    Icon {
                        id: arrow
                        anchors.left: label.right
                        anchors.leftMargin: Theme.spaceXs
                        anchors.verticalCenter: parent.verticalCenter
                        name: !title.sorted ? "caret-up-down" : head.descending ? "caret-down" : "caret-up"
                        size: 14
                        color: title.sorted ? Theme.primary : Theme.textSoft
                        visible: title.modelData.sortable
                    }
                }
            }
        }
    }
}
