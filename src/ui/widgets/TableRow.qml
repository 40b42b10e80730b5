import QtQuick
import Palvora.Theme

// A row of an AppTable, in a line or as a small form.
Pressable {
    id: control

    required property TableMeasures measures
    required property var model
    required property int index

    readonly property var columns: measures.shown

    focusPolicy: Qt.StrongFocus
    text: columns.map(column => [column.textOf(model), column.noteOf(model)].filter(part => part).join(" ")).filter(part => part).join(", ")
    radius: Theme.radiusS
    ringGap: -2
    implicitHeight: contentItem.implicitHeight
    Accessible.role: Accessible.Row

    contentItem: Loader {
        sourceComponent: control.measures.narrow ? form : line
    }
    background: Rectangle {
        radius: control.radius
        color: !control.interactive ? "transparent" : control.down ? Theme.pressed : control.hovered ? Theme.hover : "transparent"

        // Above: which row is the last a list tells too late when rows go and come at once.
        AppDivider {
            width: parent.width
            visible: control.index > 0
        }
    }

    Component {
        id: line
        Item {
            implicitHeight: Math.max(52, cells.implicitHeight + 2 * Theme.spaceS)
            Row {
                id: cells
                x: control.measures.margin
                width: parent.width - 2 * x
                anchors.verticalCenter: parent.verticalCenter
                spacing: control.measures.gap

                Repeater {
                    model: control.columns
                    TableCell {
                        required property int index
                        anchors.verticalCenter: parent.verticalCenter
                        width: control.measures.widths[index]
                        row: control.model
                    }
                }
            }
        }
    }
    Component {
        id: form
        Item {
            id: parts

            readonly property var columns: control.columns.filter(column => column.inForm)
            readonly property var others: columns.slice(1)

            implicitHeight: lines.height + 2 * Theme.spaceM

            Column {
                id: lines
                x: control.measures.margin
                y: Theme.spaceM
                width: parent.width - 2 * x
                spacing: Theme.spaceSign

                Item {
                    width: parent.width
                    height: Math.max(first.height, buttons.height)
                    TableCell {
                        id: first
                        anchors.left: parent.left
                        anchors.right: buttons.left
                        anchors.verticalCenter: parent.verticalCenter
                        modelData: parts.columns[0]
                        row: control.model
                        strong: true
                    }
                    Row {
                        id: buttons
                        anchors.right: parent.right
                        anchors.verticalCenter: parent.verticalCenter
                        Repeater {
                            model: parts.others.filter(column => column.buttons)
                            TableCell {
                                width: modelData.fixedWidth
                                row: control.model
                            }
                        }
                    }
                }
                Repeater {
                    model: parts.others.filter(column => !column.buttons)
                    Item {
                        id: named

                        required property TableColumn modelData

                        width: lines.width
                        height: Math.max(20, name.height, cell.height)
                        AppText {
                            id: name
                            anchors.left: parent.left
                            anchors.verticalCenter: parent.verticalCenter
                            width: Math.floor(parent.width * 0.4)
                            text: named.modelData.title
                            Accessible.ignored: true
                            soft: true
                            font.pixelSize: Theme.smallSize
                            wrapMode: Text.WordWrap
                            maximumLineCount: 2
                            elide: Text.ElideRight
                        }
                        TableCell {
                            id: cell
                            anchors.left: name.right
                            anchors.leftMargin: Theme.spaceS
                            anchors.right: parent.right
                            anchors.verticalCenter: parent.verticalCenter
                            modelData: named.modelData
                            row: control.model
                        }
                    }
                }
            }
        }
    }
}
