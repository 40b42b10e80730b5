import QtQuick
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// The inside of a ProgressDialog.
Column {
    id: content

    required property ProgressDialog progress
    readonly property real maximumWidth: 260

    signal finished(var answer)

    width: parent ? parent.width : implicitWidth
    spacing: Theme.spaceL
    topPadding: Theme.spaceM
    bottomPadding: Theme.spaceM

    Connections {
        target: content.progress
        function onOver() {
            content.finished(undefined);
        }
    }
    Spinner {
        anchors.horizontalCenter: parent.horizontalCenter
    }
    AppText {
        width: parent.width
        text: Texts.commonLoading
        soft: true
        horizontalAlignment: Text.AlignHCenter
        Spoken.news: text
    }
}
