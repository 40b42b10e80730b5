import QtQuick
import Palvora.Theme
import Palvora.Widgets

// People who could be meant by what is being typed.
Rectangle {
    id: mentions

    // {chatId, name, initials}
    required property var people
    required property int current

    signal picked(string chatId)

    implicitHeight: Math.min(176, list.contentHeight + 8)
    radius: Theme.radius
    color: Theme.surface
    border.width: 1
    border.color: Theme.border

    ListView {
        id: list
        anchors.fill: parent
        anchors.margins: Theme.spaceXs
        clip: true
        boundsBehavior: Flickable.StopAtBounds
        model: mentions.people
        currentIndex: mentions.current
        highlightMoveDuration: 0
        HeardRow { row: mentions.visible ? list.currentItem : null }

        delegate: AppListRow {
            id: row

            required property var modelData

            width: ListView.view.width
            implicitHeight: 40
            focusPolicy: Qt.NoFocus
            chosen: ListView.isCurrentItem
            text: modelData.name
            leading: Component {
                PersonMark {
                    size: 24
                    radius: 12
                    initials: row.modelData.initials
                }
            }
            onClicked: mentions.picked(modelData.chatId)
        }
    }
}
