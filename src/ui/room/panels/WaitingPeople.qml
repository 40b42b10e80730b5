import QtQuick
import QtQuick.Templates as T
import Palvora.Pages.RoomPanels
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// Those who wait to be let in; nothing when nobody does.
Column {
    id: waiting

    // Of the list; it scrolls beyond that.
    property real tallest: 240
    readonly property bool any: model.people.count > 0

    WaitingPeopleModel { id: model }

    PanelHeading {
        text: Texts.room_waitingRoom
        count: model.people.count
    }
    ListView {
        width: parent.width
        height: Math.min(waiting.tallest, (currentItem?.height ?? 48) * count)
        clip: true
        model: waiting.people
        Unasked.rows: waiting.people
        boundsBehavior: Flickable.StopAtBounds
        T.ScrollBar.vertical: AppScrollBar {}

        delegate: PersonLine {
            id: person

            required isPhone
            required property string key
            required property bool answeredRing

            width: ListView.view.width
            note: answeredRing ? Texts.room_waitingAnsweredCall : ""
            noteColor: Theme.success

            PanelPill {
                text: Texts.room_reject
                Accessible.name: text + ", " + person.name
                onClicked: model.deny(person.key)
            }
            Item { width: Theme.spaceS; height: 1 }
            PanelPill {
                text: Texts.room_accept
                Accessible.name: text + ", " + person.name
                strong: true
                onClicked: model.admit(person.key)
            }
        }
    }
    readonly property var people: model.people

    Item {
        width: parent.width
        height: Theme.spaceL

        AppDivider {
            anchors.verticalCenter: parent.verticalCenter
            width: parent.width
        }
    }
}
