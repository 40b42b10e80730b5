import QtQuick
import Palvora.Pages.RoomPanels
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// Those who wait to be let in; nothing when nobody does.
Column {
    id: waiting

    // Of the list; it scrolls beyond that.
    required property real tallest
    readonly property bool any: model.people.count > 0
    // Whoever decides on one after the other with Enter does the same with the next.
    property bool refuses: false
    // How many have gone while the keyboard was on them: it comes to somebody else then.
    property int gone: 0

    WaitingPeopleModel { id: model }

    PanelHeading {
        text: Texts.room_waitingRoom
        count: model.people.count
    }
    ShortPeopleList {
        tallest: waiting.tallest
        model: waiting.people

        delegate: PersonLine {
            id: person

            required isPhone
            required property string key
            required property bool answeredRing

            width: ListView.view.width
            ListView.onRemove: if (activeFocus) ++waiting.gone
            note: answeredRing ? Texts.room_waitingAnsweredCall : ""
            noteColor: Theme.success

            PanelPill {
                text: Texts.room_reject
                focus: waiting.refuses
                onActiveFocusChanged: if (activeFocus) waiting.refuses = true
                Accessible.name: text + ", " + person.name
                onClicked: model.deny(person.key)
            }
            Item { width: Theme.spaceS; height: 1 }
            PanelPill {
                text: Texts.room_accept
                focus: !waiting.refuses
                onActiveFocusChanged: if (activeFocus) waiting.refuses = false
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
