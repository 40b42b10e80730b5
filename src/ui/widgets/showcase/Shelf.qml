import QtQuick
import Palvora.Theme
import Palvora.Widgets

// A row of widgets of one kind.
Column {
    id: shelf

    required property string name
    default property alias content: flow.data
    property alias align: flow.spacing

    width: parent.width
    spacing: Theme.spaceM

    AppText {
        width: parent.width
        text: shelf.name
        soft: true
        font.pixelSize: Theme.captionSize
        font.weight: Font.DemiBold
    }
    Flow {
        id: flow
        width: parent.width
        spacing: Theme.spaceL
    }
}
