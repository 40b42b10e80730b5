import QtQuick
import QtQuick.Templates as T
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// What lies over the pages of a window: the dialogs asked for through Modals, and the toasts. The
// main window has one.
Item {
    id: overlay

    anchors.fill: parent

    // The dialog on top. Toasts stand above it where it covers the bottom of the window.
    property AppDialog dialog
    readonly property real covered: dialog && !dialog.wide ? dialog.height : 0

    Connections {
        target: Modals
        function onRequested(request) {
            if (!request.claim())
                return;
            overlay.dialog = dialogs.createObject(overlay, { request: request });
            overlay.dialog.open();
        }
    }

    Component {
        id: dialogs

        AppDialog {
            id: dialog

            required property ModalRequest request

            dismissible: request.dismissible
            onFinished: answer => request.finish(answer)
            onClosed: destroy()
            Component.onDestruction: request.release()

            readonly property Connections dismissal: Connections {
                target: Modals
                function onDismissed() {
                    if (dialog.dismissible)
                        dialog.close();
                }
            }
            Component.onCompleted: {
                const content = request.content;
                const component = content instanceof Component ? content : Qt.createComponent(content);
                const item = component.createObject(dialog.contentItem.contentItem.children[0], request.properties);
                if (!item) {
                    console.warn(component.errorString());
                    return;
                }
                item.finished.connect(dialog.finish);
                if (item.maximumWidth)
                    dialog.maximumWidth = item.maximumWidth;
            }
        }
    }

    T.Popup {
        parent: T.Overlay.overlay
        visible: Toasts.visible
        closePolicy: T.Popup.NoAutoClose
        z: 1000
        x: parent ? Math.round((parent.width - width) / 2) : 0
        y: parent ? Math.max(Toasts.offset, parent.height - height - Toasts.offset - overlay.covered) : 0
        horizontalPadding: 14
        verticalPadding: 8
        height: contentItem.implicitHeight + topPadding + bottomPadding
        width: parent ? Math.min(420, parent.width - 32, Math.ceil(measure.implicitWidth) + 28) : 0

        // The width the message would like to have.
        AppText {
            id: measure
            text: Toasts.message
            wrapMode: Text.NoWrap
            visible: false
        }
        contentItem: AppText {
            text: Toasts.message
            color: "#FFFFFF"
            lineHeight: 1.3
            horizontalAlignment: Text.AlignHCenter
            Accessible.role: Accessible.AlertMessage
            Accessible.name: text
        }
        background: Rectangle {
            color: "#E639433F"
            radius: 12
        }
        enter: Transition {
            NumberAnimation { property: "opacity"; from: 0; to: 1; duration: Theme.normal }
        }
        exit: Transition {
            NumberAnimation { property: "opacity"; to: 0; duration: Theme.quick }
        }
    }
}
