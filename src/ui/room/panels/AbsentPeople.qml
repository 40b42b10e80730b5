import QtQuick
import QtQuick.Templates as T
import Palvora.Pages.RoomPanels
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// Invitees who are not here yet; nothing when the meeting rings nobody.
Column {
    id: absent

    required property string meetingId

    // Of the list; it scrolls beyond that.
    property real tallest: 240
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
    ListView {
        width: parent.width
        height: Math.min(absent.tallest, (currentItem?.height ?? 48) * count)
        clip: true
        model: absent.people
        Unasked.rows: absent.people
        boundsBehavior: Flickable.StopAtBounds
        T.ScrollBar.vertical: AppScrollBar {}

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
