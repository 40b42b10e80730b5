import QtQuick
import Palvora.Frames
import Palvora.Pages.Contacts
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

PageFrame {
    id: page

    readonly property bool beside: Theme.wide

    title: Texts.settingsContacts
    home: "/profile"
    scrolling: false
    loading: contacts.loading
    failure: contacts.failure
    onRetried: contacts.reload()
    unsaved: side.item?.unsaved ?? false
    tools: AppIconButton {
        visible: !page.beside
        iconName: "user-plus"
        text: Texts.contactAddContact
        onClicked: page.openForm(0)
    }

    function openForm(contactId: var) {
        Modals.show(Qt.resolvedUrl("ContactDialog.qml"), { contactId: contactId }, undefined);
    }

    ContactsModel { id: contacts }

    Item {
        x: (parent.width - width) / 2
        width: Math.min(parent.width - 2 * page.margin, page.beside ? 960 : 640)
        height: parent.height

        Item {
            id: list
            anchors.left: parent.left
            width: page.beside ? parent.width - side.width - Theme.spaceXl : parent.width
            height: parent.height

            BoxedTextField {
                id: search
                y: page.margin
                width: parent.width
                visible: !contacts.empty
                iconName: "magnifying-glass"
                clearable: true
                placeholderText: Texts.contactSearchHint
                onShownChanged: contacts.search = shown
            }
            AppText {
                id: count
                anchors.top: search.bottom
                anchors.topMargin: Theme.spaceM
                width: parent.width
                visible: !contacts.empty
                text: contacts.countText
                soft: true
                font.pixelSize: Theme.smallSize
            }
            RowsView {
                anchors.top: count.bottom
                anchors.topMargin: Theme.spaceS
                anchors.bottom: parent.bottom
                width: parent.width
                focus: true
                visible: contacts.rows.count > 0
                model: contacts.rows
                delegate: ContactRow {
                    width: ListView.view.width
                    onEditWanted: page.openForm(contactId)
                    onRemoveWanted: contacts.remove(contactId)
                }
            }
            EmptyStateView {
                anchors.fill: parent
                visible: contacts.nothingFound
                iconName: "magnifying-glass"
                title: Texts.contactNoMatches
            }
            EmptyStateView {
                anchors.fill: parent
                visible: contacts.empty
                iconName: "users"
                title: Texts.contactNoContactsYet
                message: page.beside ? Texts.contactEmptyWideBlurb : Texts.contactNoContactsBlurb
                actionLabel: page.beside ? "" : Texts.contactAddContact
                onAction: page.openForm(0)
            }
        }
        Loader {
            id: side
            anchors.right: parent.right
            y: page.margin
            width: 340
            active: page.beside
            sourceComponent: SectionCard {
                readonly property alias unsaved: form.unsaved

                title: Texts.contactAddContact

                Item {
                    width: parent.width
                    height: form.height + 2 * Theme.spaceL

                    ContactForm {
                        id: form
                        x: Theme.spaceL
                        y: Theme.spaceL
                        width: parent.width - 2 * x
                        cancellable: false
                        onFinished: clear()
                    }
                }
            }
        }
    }
}
