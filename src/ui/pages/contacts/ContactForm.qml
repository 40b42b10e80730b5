import QtQuick
import Palvora.Forms
import Palvora.Pages.Contacts
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// By address, or found among the people with an account.
Column {
    id: form

    property alias contactId: contact.contactId
    readonly property bool editing: contactId !== 0
    readonly property bool unsaved: contact.unsaved
    property bool cancellable: true

    signal finished()
    signal cancelled()

    function clear() {
        contact.clear();
        search.text = "";
        // Where the next one begins.
        if (email.activeFocus)
            name.forceActiveFocus(Qt.TabFocusReason);
    }

    width: parent ? parent.width : 0
    spacing: Theme.spaceL

    ContactFormModel {
        id: contact
        onFinished: form.finished()
    }
    AppTabs {
        id: ways
        width: parent.width
        visible: !form.editing
        labels: [Texts.contactByEmail, Texts.contactSearchUsers]
    }
    Column {
        width: parent.width
        spacing: Theme.spaceL
        visible: form.editing || ways.currentIndex === 0

        FormTextField {
            id: name
            width: parent.width
            focus: form.cancellable
            field: contact.name
            label: Texts.contactNameLabel
            next: email
        }
        FormTextField {
            id: email
            width: parent.width
            field: contact.email
            label: Texts.contactEmailLabel
            input.inputMethodHints: Qt.ImhEmailCharactersOnly
            onSubmitted: contact.save()
        }
    }
    Column {
        width: parent.width
        spacing: Theme.spaceS
        visible: !form.editing && ways.currentIndex === 1

        AppTextField {
            id: search
            width: parent.width
            fill: Theme.surface
            radius: Theme.radiusCard
            fieldHeight: 48
            placeholderText: Texts.contactSearchByNameHint
            onShownChanged: contact.search = shown
        }
        Item {
            width: parent.width
            height: 220

            RowsView {
                anchors.fill: parent
                model: contact.found
                delegate: AppListRow {
                    id: user

                    required property var model

                    width: ListView.view.width
                    text: model.name
                    subtitle: model.email
                    leading: UserAvatar {
                        radius: 18
                        initials: user.model.initials
                        pictureUrl: user.model.pictureUrl
                    }
                    trailing: Icon {
                        name: "user-plus"
                        color: Theme.primary
                    }
                    onClicked: contact.add(model.userId)
                }
            }
            Spinner {
                anchors.centerIn: parent
                visible: contact.searching
                size: 24
            }
            AppText {
                anchors.centerIn: parent
                width: parent.width - 2 * Theme.spaceL
                text: contact.searchNote
                soft: true
                horizontalAlignment: Text.AlignHCenter
            }
        }
    }
    ErrorBanner {
        width: parent.width
        text: contact.error
    }
    FormActions {
        width: parent.width
        visible: form.editing || ways.currentIndex === 0
        text: form.editing ? Texts.contactSaveChanges : Texts.contactAddContact
        busy: contact.busy
        cancellable: form.cancellable
        onAccepted: contact.save()
        onCancelled: form.cancelled()
    }
}
