import QtQuick

// An emoji in colour: the other fonts draw some of them as black signs.
Text {
    property real size: 24

    font.family: "Noto Color Emoji"
    font.pixelSize: size
    textFormat: Text.PlainText
    horizontalAlignment: Text.AlignHCenter
    verticalAlignment: Text.AlignVCenter
}
