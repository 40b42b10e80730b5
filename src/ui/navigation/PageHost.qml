import QtQuick

// Shows one page: its file with its inputs. When only the inputs change, the page stays.
FocusScope {
    id: host

    required property url source
    required property var inputs
    readonly property alias page: loader.item

    Loader {
        id: loader
        anchors.fill: parent
        focus: true
    }

    property bool ready: false

    function load() {
        if (ready)
            loader.setSource(source, inputs);
    }

    onSourceChanged: load()
    onInputsChanged: {
        if (!loader.item || loader.source != source)
            return;
        // The new inputs can come before the new source.
        for (const name in inputs)
            if (name in loader.item)
                loader.item[name] = inputs[name];
    }
    Component.onCompleted: {
        ready = true;
        load();
    }
}
