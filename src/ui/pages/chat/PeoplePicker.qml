import QtQuick
import QtQuick.Templates as T
import Palvora.Pages.Chat
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// Finds the person to write to. The keyboard stays in the field: whoever moves in the list and then
// types a name searches, and Enter takes whom he sees marked.
AnchoredPopup {
    id: picker

    required property ChatPanelModel chat
    property var people: []

    signal picked(string chatId)

    function find(name: string) {
        people = chat.people(name);
        list.currentIndex = people.findIndex(one => one.meant);
    }
    function pick(person: var) {
        close();
        picked(person.chatId);
    }

    onAboutToShow: {
        search.text = "";
        find("");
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
            onShownChanged: picker.find(shown)
            onAccepted: {
                if (list.currentItem)
                    picker.pick(picker.people[list.currentIndex]);
            }
            Keys.onPressed: event => {
                const step = { [Qt.Key_Down]: 1, [Qt.Key_Up]: -1 }[event.key];
                if (!step)
                    return;
                event.accepted = true;
                list.currentIndex = Math.max(0, Math.min(list.count - 1, list.currentIndex + step));
            }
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
            highlightMoveDuration: 0
            T.ScrollBar.vertical: AppScrollBar {}
            HeardRow { row: picker.opened ? list.currentItem : null }

            delegate: AppListRow {
                id: row

                required property var modelData

                width: ListView.view.width
                implicitHeight: 44
                focusPolicy: Qt.NoFocus
                text: modelData.name
                chosen: ListView.isCurrentItem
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
