import QtQuick
import Palvora.Widgets

// Shows one page: its file with its inputs. Other inputs, such as another link's token, start it
// anew.
FocusScope {
    id: host

    required property url source
    required property var inputs
    readonly property alias page: loader.item

    Loader {
        id: loader
        anchors.fill: parent
        focus: true
        // Whatever the page is made of, the keys reach it.
        onLoaded: item.focus = true
    }

    property string opened

    function open() {
        const wanted = source + JSON.stringify(inputs);
        if (wanted === opened)
            return;
        opened = wanted;
        loader.setSource(source, inputs);
    }

    // Later, because the new inputs and the new source come one after the other.
    onSourceChanged: opening.call()
    onInputsChanged: opening.call()
    Later {
        id: opening
        onDue: host.open()
    }
    Component.onCompleted: open()
}
