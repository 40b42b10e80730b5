import QtQuick
import Palvora.Devices
import Palvora.Texts
import Palvora.Widgets

// Which camera, microphone or loudspeaker is used.
AppSelect {
    id: select

    required property int kind
    property alias systemCamera: menu.systemCamera

    label: menu.label
    helpText: menu.note
    emptyText: Texts.settings_noDevicesFound
    enabled: menu.entries.length > 0
    model: menu.entries
    textRole: "text"
    onActivated: index => {
        menu.choose(index);
        follow();
    }
    Component.onCompleted: follow()

    // The select has moved by itself; what counts is the device in use.
    function follow() {
        currentIndex = Qt.binding(() => menu.chosen);
    }

    DeviceMenu {
        id: menu
        kind: select.kind
        onEntriesChanged: select.follow()
    }
}
