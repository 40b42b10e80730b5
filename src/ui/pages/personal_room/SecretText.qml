import QtQuick
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// Something that is not for everybody's eyes: dots until it is asked for.
Flow {
    id: line

    property string caption
    required property string secret
    property bool shown: false

    width: parent ? parent.width : implicitWidth
    spacing: Theme.spaceM

    AppText {
        visible: text !== ""
        text: line.caption
    }
    AppText {
        visible: line.secret !== ""
        text: line.shown ? "\u2066" + line.secret + "\u2069" : "•••••••"
        soft: !line.shown
    }
    AppLink {
        visible: line.secret !== ""
        text: line.shown ? Texts.pmi_hide : Texts.pmi_show
        onClicked: line.shown = !line.shown
    }
}
