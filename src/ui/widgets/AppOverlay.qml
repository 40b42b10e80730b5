import QtQuick
import QtQuick.Templates as T
import Palvora.Theme
import Palvora.Widgets

// What lies over the pages of a window: the dialogs asked for through Modals, and the toasts. The
// main window has one.
Item {
    id: overlay

    // The open page; its dialogs look like it.
    property Item page
    // The keyboard returns to them when nothing lies above.
    property alias pages: guard.pages

    anchors.fill: parent
    Theme.ofMeeting: page ? page.Theme.ofMeeting : parent.Theme.ofMeeting

    FocusGuard {
        id: guard
    }

    Connections {
        target: Modals
        function onRequested(request) {
            if (!request.claim())
                return;
            dialogs.createObject(overlay, { request: request }).open();
        }
    }

    Component {
        id: dialogs

        AppDialog {
            id: dialog

            required property ModalRequest request

            dismissible: request.dismissible
            ofPage: request.ofPage
            onFinished: answer => request.finish(answer)
            readonly property Connections dropping: Connections {
                target: dialog.request
                function onDropped() {
                    dialog.close();
                }
            }
            onClosed: destroy()
            Component.onDestruction: request.release()

            Component.onCompleted: {
                const content = request.content;
                const component = content instanceof Component ? content : Qt.createComponent(content);
                const item = component.createObject(dialog.contentItem.contentItem.children[0], request.properties);
                if (!item) {
                    console.warn(component.errorString());
                    return;
                }
                item.finished.connect(dialog.finish);
                // A whole page brings margins of its own, and says when one may leave it.
                if (item.fillsDialog) {
                    dialog.padding = 0;
                    dialog.dismissible = Qt.binding(() => dialog.request.dismissible && item.closable);
                }
                if (item.unsaved !== undefined)
                    dialog.unsaved = Qt.binding(() => item.unsaved);
                dialog.unasked = item.unasked ?? false;
                if (item.maximumWidth)
                    dialog.maximumWidth = item.maximumWidth;
            }
        }
    }

    TopNotice {
        id: notice

        readonly property real usual: parent ? parent.height - height - Toasts.offset : 0
        property real free: usual

        messages: Toasts
        visible: Toasts.visible
        x: parent ? Math.round((parent.width - width) / 2) : 0
        y: Math.max(Toasts.offset, Math.min(usual, free))
        horizontalPadding: 14
        verticalPadding: Theme.spaceS
        height: contentItem.implicitHeight + topPadding + bottomPadding
        width: parent ? Math.min(420, parent.width - 32, Math.ceil(measure.implicitWidth) + 28 + button.space) : 0

        Connections {
            target: notice.visible ? overlay.Window.window : null
            function onAfterAnimating() {
                notice.free = Layers.aboveQuestions(notice.contentItem.parent, notice.usual);
            }
        }
        // The width the message would like to have.
        AppText {
            id: measure
            text: Toasts.message
            wrapMode: Text.NoWrap
            visible: false
        }
        contentItem: Item {
            implicitHeight: Math.max(message.implicitHeight, button.visible ? button.implicitHeight : 0)

            AppText {
                id: message
                anchors.left: parent.left
                anchors.verticalCenter: parent.verticalCenter
                width: parent.width - button.space
                text: Toasts.message
                color: Theme.colorInk
                lineHeight: 1.3
                wrapMode: Text.Wrap
                horizontalAlignment: button.visible ? Text.AlignLeft : Text.AlignHCenter
                Spoken.news: text
            }
            Pressable {
                id: button

                readonly property real space: visible ? implicitWidth + Theme.spaceS : 0

                anchors.right: parent.right
                anchors.verticalCenter: parent.verticalCenter
                visible: text !== ""
                text: Toasts.actionLabel
                implicitWidth: Math.ceil(contentItem.implicitWidth) + 24
                implicitHeight: contentItem.implicitHeight + 14
                onClicked: Toasts.act()

                contentItem: AppText {
                    text: button.text
                    color: Theme.colorInk
                    font.weight: Font.DemiBold
                    wrapMode: Text.NoWrap
                    horizontalAlignment: Text.AlignHCenter
                }
                background: Rectangle {
                    radius: Theme.radius
                    color: Theme.colorLine
                    PressTint {
                        control: button
                        color: Theme.colorInk
                    }
                }
            }
        }
        background: Rectangle {
            color: Theme.snack
            radius: Theme.radius
            Shadow {
                color: Theme.popupShadow
            }
        }
        enter: Transition {
            NumberAnimation { property: "opacity"; from: 0; to: 1; duration: Theme.normal }
        }
        exit: Transition {
            NumberAnimation { property: "opacity"; to: 0; duration: Theme.quick }
        }
    }
}
