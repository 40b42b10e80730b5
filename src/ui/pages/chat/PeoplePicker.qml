import QtQuick
import QtQuick.Templates as T
import Palvora.Pages.Chat
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// Finds the person to write to.
AnchoredPopup {
    id: picker

    required property ChatPanelModel chat
    property var people: []

    signal picked(string chatId)

    function pick(person: var) {
        close();
        picked(person.chatId);
    }

    onAboutToShow: {
        search.text = "";
        people = chat.people("");
        search.forceActiveFocus();
    }

    contentItem: Item {
        implicitWidth: 264
        implicitHeight: search.height + 12 + Math.max(64, Math.min(260, list.contentHeight))

        AppTextField {
            id: search
            x: 8
            width: parent.width - 16
            focus: true
            fieldHeight: 38
            iconName: "magnifying-glass"
            placeholderText: Texts.chat_searchPeople
            onShownChanged: picker.people = picker.chat.people(shown)
            onAccepted: {
                const person = picker.people.find(one => one.meant);
                if (person)
                    picker.pick(person);
            }
            Keys.onDownPressed: list.forceActiveFocus(Qt.TabFocusReason)
        }
        ListView {
            id: list
            anchors.top: search.bottom
            anchors.topMargin: Theme.spaceS
            anchors.bottom: parent.bottom
            width: parent.width
            clip: true
            boundsBehavior: Flickable.StopAtBounds
            model: picker.people
            keyNavigationEnabled: true
            T.ScrollBar.vertical: AppScrollBar {}

            delegate: AppListRow {
                id: row

                required property var modelData
                required property int index

                width: ListView.view.width
                implicitHeight: 44
                text: modelData.name
                chosen: modelData.meant
                focus: ListView.isCurrentItem
                leading: Component {
                    PersonMark {
                        size: 26
                        radius: 13
                        initials: row.modelData.initials
                        iconName: row.modelData.chatId === "" ? "chat/group" : ""
                    }
                }
                onClicked: picker.pick(modelData)
            }
        }
        AppText {
            anchors.centerIn: list
            visible: picker.people.length === 0
            text: Texts.chat_noPeopleFound
            soft: true
            font.pixelSize: Theme.smallSize
        }
    }
}
