import QtQuick
import Palvora.Theme
import Palvora.Widgets

// What is wrong with a field, or a word of help, right below it.
Row {
    property string error
    property string help

    visible: error !== "" || help !== ""
    Spoken.remark: error
    topPadding: Theme.spaceSign
    spacing: Theme.spaceSign

    Icon {
        id: sign
        name: "warning-circle"
        size: 16
        color: Theme.errorText
        visible: parent.error !== ""
    }
    AppText {
        width: parent.width - (sign.visible ? sign.width + parent.spacing : 0)
        text: parent.error !== "" ? parent.error : parent.help
        color: parent.error !== "" ? Theme.errorText : Theme.textSoft
        font.pixelSize: Theme.smallSize
        maximumLineCount: 4
        Accessible.role: Accessible.StaticText
        Accessible.name: text
    }
}
