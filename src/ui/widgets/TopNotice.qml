import QtQuick
import QtQuick.Templates as T
import Palvora.Widgets

// What is said above everything else in the window, dialogs and calls included. It takes no keys from
// what lies below.
PlainPopup {
    id: notice

    // Says with changed() that it is another message now, whose buttons take no press at first.
    property QtObject messages

    parent: T.Overlay.overlay
    closePolicy: T.Popup.NoAutoClose
    z: 1000
    onAboutToShow: Layers.letTabIn(contentItem.parent)

    readonly property Connections news: Connections {
        target: notice.messages
        function onChanged() {
            notice.contentItem.Unasked.begin();
        }
    }
}
