import QtQuick
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// How long the meeting lasts. Digits run from left to right in every language.
AppText {
    color: Theme.colorInk
    font.weight: Font.DemiBold
    wrapMode: Text.NoWrap
    visible: text !== ""
    Accessible.role: Accessible.StaticText
    Accessible.name: Texts.meeting_duration + ": " + text
}
