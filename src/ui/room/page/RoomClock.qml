import QtQuick
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// How long the meeting lasts. Digits run from left to right in every language.
AppText {
    id: clock

    // Some digits are wider than others. What has not changed stays where it is.
    width: Math.ceil(widest.advanceWidth)
    LayoutMirroring.enabled: false
    color: Theme.colorInk
    font.weight: Font.DemiBold
    wrapMode: Text.NoWrap
    visible: text !== ""
    Accessible.role: Accessible.StaticText
    Accessible.name: Texts.meeting_duration + ": " + text

    TextMetrics {
        id: widest
        font: clock.font
        text: clock.text.replace(/\d/g, "0")
    }
}
