import QtQuick
import QtQuick.Templates as T
import Palvora.Invite
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// Finds people in the address book, takes any address, and lists who is invited. What fits is offered
// over the page while one types, so that nothing below moves.
Column {
    id: control

    required property InviteModel model
    property alias placeholderText: field.placeholderText
    property alias label: field.label
    // For forms of one column.
    property bool large: false
    property alias input: field.input

    width: 280

    BoxedTextField {
        id: field

        width: parent.width
        fieldHeight: control.large ? 41 : 34
        textSize: control.large ? Theme.bodySize : Theme.smallSize
        iconName: control.large ? "magnifying-glass" : ""
        clearable: true
        inputMethodHints: Qt.ImhEmailCharactersOnly | Qt.ImhNoPredictiveText
        text: control.model.text
        errorText: control.model.error
        // A whole address that is pasted goes over to the people at once, and is never shown.
        onTextChanged: {
            control.model.text = text;
            list.currentIndex = -1;
        }
        onShownChanged: {
            control.model.search = shown;
            list.currentIndex = -1;
            suggest();
        }
        // Enter takes nobody who is not seen.
        onAccepted: {
            if (!offers.opened)
                control.model.takeAddress();
            else if (list.currentIndex < 0)
                control.model.submit();
            else
                control.model.take(list.currentIndex);
        }

        // Enter is meant for the field alone.
        Keys.onReturnPressed: {}
        Keys.onEnterPressed: {}
        Keys.onEscapePressed: event => {
            event.accepted = offers.opened;
            offers.close();
        }
        Keys.onPressed: event => {
            const step = { [Qt.Key_Down]: 1, [Qt.Key_Up]: -1 }[event.key];
            if (!step || list.count === 0)
                return;
            event.accepted = true;
            suggest();
            list.currentIndex = Math.max(-1, Math.min(list.count - 1, list.currentIndex + step));
        }

        readonly property bool hasOffers: input.activeFocus && (control.model.hasOffers || shown.trim() !== "")
        onHasOffersChanged: suggest()
        function suggest() {
            if (!hasOffers)
                return offers.close();
            offers.place();
            offers.open();
        }

        PlainPopup {
            id: offers

            // Over the part of the page that scrolls, and nothing else: whoever presses "Save" below it
            // means nobody in the list.
            readonly property Item page: {
                let around = control.parent;
                while (around?.parent && !(around instanceof Flickable))
                    around = around.parent;
                return around;
            }
            // What one types stays in sight, and what is wrong with it.
            property bool above: false
            property real room: 168
            readonly property real wanted: Math.min(contentItem.implicitHeight, 168) + 2 * padding
            function place() {
                const view = page.mapToItem(field, 0, 0, page.width, page.height);
                const over = -view.top, under = view.bottom - field.height;
                above = under < wanted + Theme.spaceXs + margins && over > under;
                room = Math.max(over, under) - Theme.spaceXs - margins;
                // They go with the field when it is scrolled out of sight.
                if (Math.min(over, under) <= -field.height)
                    close();
            }
            property Connections following: Connections {
                target: offers.visible ? field.Window.window : null
                function onAfterAnimating() {
                    offers.place();
                }
            }

            y: above ? -height - Theme.spaceXs : field.height + Theme.spaceXs
            width: field.width
            height: Math.min(wanted, room)
            padding: Theme.spaceXs
            margins: Theme.spaceS
            closePolicy: T.Popup.NoAutoClose
            onAboutToHide: list.currentIndex = -1
            background: PopupSurface {}

            contentItem: ListView {
                id: list
                implicitHeight: count > 0 ? contentHeight : nobody.height
                clip: true
                model: control.model.offers
                currentIndex: -1
                boundsBehavior: Flickable.StopAtBounds
                highlightMoveDuration: 0
                T.ScrollBar.vertical: AppScrollBar {}
                HeardRow { row: offers.opened ? list.currentItem : null }

                AppText {
                    id: nobody
                    width: parent.width
                    padding: Theme.spaceM
                    text: Texts.meeting_inviteNoMatches
                    soft: true
                    font.pixelSize: Theme.smallSize
                    visible: list.count === 0
                }
                delegate: AppListRow {
                    id: row

                    required property int index
                    required property string title
                    required subtitle
                    required property string initials
                    required property string picture
                    required property bool typed

                    width: ListView.view.width
                    focusPolicy: Qt.NoFocus
                    horizontalPadding: Theme.spaceM
                    verticalPadding: Theme.spaceXs
                    text: typed ? Texts.meeting_inviteAddAddress(title) : title
                    chosen: ListView.isCurrentItem
                    onClicked: {
                        // This row is gone once it is taken.
                        field.input.forceActiveFocus();
                        control.model.take(index);
                    }
                    leading: row.typed ? plus : avatar
                    Component {
                        id: avatar
                        UserAvatar { radius: 16; initials: row.initials; pictureUrl: row.picture }
                    }
                    Component {
                        id: plus
                        Rectangle {
                            width: 32
                            height: 32
                            radius: 16
                            color: Theme.primarySoft
                            Icon { anchors.centerIn: parent; name: "plus"; size: 16; color: Theme.primary }
                        }
                    }
                }
            }
        }
    }
    Item { width: 1; height: Theme.spaceXs; visible: people.visible }
    CardRows {
        id: people
        model: control.model.people
        delegate: Item {
            id: person

            required property int index
            required property string name
            required property string email
            required property string initials

            width: ListView.view.width
            height: 44

            AppDivider { width: parent.width; visible: person.index > 0 }
            UserAvatar {
                id: face
                anchors.verticalCenter: parent.verticalCenter
                anchors.left: parent.left
                radius: 16
                initials: person.initials
            }
            OutsideText {
                anchors.left: face.right
                anchors.leftMargin: Theme.spaceM
                anchors.right: remove.left
                height: parent.height
                written: person.name
                font.pixelSize: field.textSize
            }
            AppIconButton {
                id: remove
                anchors.right: parent.right
                anchors.verticalCenter: parent.verticalCenter
                iconName: "x"
                iconSize: 16
                text: Texts.meeting_inviteRemove
                Accessible.name: text + ", " + person.name
                onClicked: {
                    // The keyboard does not go with the row.
                    if (visualFocus)
                        field.input.forceActiveFocus(Qt.TabFocusReason);
                    control.model.remove(person.email);
                }
            }
        }
    }
}
