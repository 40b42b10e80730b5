import QtQuick
import Palvora.Theme
import Palvora.Widgets

// How long the meeting lasts. Digits run from left to right in every language.
AppText {
    color: Theme.colorInk
    font.weight: Font.DemiBold
    wrapMode: Text.NoWrap
    visible: text !== ""
}
