import QtQuick

// Shows one page: its file with its inputs. When only the inputs change, the page stays.
FocusScope {
    id: host

    required property url source
    required property var inputs

    Loader {
        id: loader
        anchors.fill: parent
        focus: true
    }

    function load() {
        loader.setSource(host.source, host.inputs);
    }

    onSourceChanged: load()
    onInputsChanged: {
        if (!loader.item || loader.source != host.source)
            return;
        for (const name in host.inputs)
            loader.item[name] = host.inputs[name];
    }
    Component.onCompleted: load()
}
