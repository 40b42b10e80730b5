import QtQuick
import Palvora.Widgets

// One panel with its inputs, which may change while it is open.
FocusScope {
    id: host

    required property url source
    required property var inputs

    signal closeRequested()
    signal leaveRequested()

    readonly property alias item: loader.item
    // Whether people have it before them.
    readonly property alias inSight: sight.clear

    implicitHeight: loader.item?.implicitHeight ?? 0

    property bool ready: false

    function load() {
        if (ready)
            loader.setSource(source, inputs);
    }

    onSourceChanged: load()
    onInputsChanged: {
        for (const name in inputs)
            if (loader.item && name in loader.item)
                loader.item[name] = inputs[name];
    }
    Component.onCompleted: {
        ready = true;
        load();
    }

    Sight {
        id: sight
        anchors.fill: parent
    }
    Loader {
        id: loader
        anchors.fill: parent
        focus: true
    }
    Connections {
        target: loader.item
        ignoreUnknownSignals: true
        function onCloseRequested() {
            host.closeRequested();
        }
        function onLeaveRequested() {
            host.leaveRequested();
        }
    }
}
