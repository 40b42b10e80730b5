import QtQuick
import Palvora.Pages.RoomPanels
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// Invitees who are not here yet; nothing when the meeting rings nobody.
Column {
    id: absent

    required property string meetingId

    // Of the list; it scrolls beyond that.
    required property real tallest
    readonly property bool any: model.people.count > 0

    AbsentPeopleModel {
        id: model
        meetingId: absent.meetingId
    }

    PanelHeading {
        text: Texts.room_notHereYet
        count: model.people.count
        actionText: model.canRingAll ? Texts.ringRingAll : ""
        onActionClicked: model.ringAll()
    }
    ShortPeopleList {
        tallest: absent.tallest
        model: absent.people

        delegate: PersonLine {
            id: person

            required property string id
            required property string status
            required property string ringText

            width: ListView.view.width
            note: status

            PanelPill {
                text: person.ringText
                Accessible.name: text + ", " + person.name
                visible: text !== ""
                onClicked: model.ring(person.id)
            }
        }
    }
    readonly property var people: model.people

    Item { width: 1; height: Theme.spaceS }
}
