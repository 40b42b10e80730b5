import QtQuick
import Palvora.Example
import Palvora.Frames
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

PageFrame {
    id: page

    title: Texts.settingsContacts
    home: "/home"
    scrolling: false
    list: people
    emptyIcon: "users"
    emptyTitle: Texts.contactNoContactsYet
    emptyText: Texts.contactNoContactsBlurb
    emptyAction: Texts.contactAddContact
    onEmptyActionChosen: add()
    tools: AppIconButton {
        iconName: "plus"
        text: Texts.contactAddContact
        onClicked: add()
    }

    function add() {
        Modals.show(Qt.resolvedUrl("PersonForm.qml"), {}, undefined);
    }

    PeopleModel { id: people }

    Item {
        anchors.horizontalCenter: parent.horizontalCenter
        width: Math.min(parent.width - 2 * page.margin, page.maximumWidth)
        height: parent.height

        AppTextField {
            id: search
            y: page.margin
            width: parent.width
            placeholderText: Texts.contactSearchHint
            onShownChanged: people.search = shown
        }
        RowsView {
            anchors.fill: parent
            anchors.topMargin: search.y + search.height + Theme.spaceM
            model: people.rows

            delegate: AppListRow {
                required property string name
                required property string email

                width: ListView.view.width
                text: name
                subtitle: email
                interactive: false
            }
        }
        EmptyStateView {
            anchors.fill: parent
            visible: people.nothingFound
            iconName: "magnifying-glass"
            title: Texts.contactNoMatches
        }
    }
}
