import QtQuick
import Palvora.Theme

// A short word or a count on a coloured ground.
Rectangle {
    id: badge

    enum Tone { Neutral, Info, Success, Warning, Danger, Count }

    required property string text
    property int tone: AppBadge.Neutral

    readonly property var grounds: [Theme.field, Theme.primarySoft, Theme.successSoft,
                                    Theme.warningSoft, Theme.errorSoft, Theme.error]
    readonly property var inks: [Theme.textSoft, Theme.primary, Theme.success, Theme.warning,
                                 Theme.error, Theme.colorInk]

    implicitWidth: Math.max(implicitHeight, Math.ceil(label.implicitWidth) + (tone === AppBadge.Count ? 10 : 16))
    implicitHeight: tone === AppBadge.Count ? 18 : 24
    radius: height / 2
    color: grounds[tone]

    AppText {
        id: label
        anchors.centerIn: parent
        text: badge.text
        color: badge.inks[badge.tone]
        font.pixelSize: badge.tone === AppBadge.Count ? 11 : Theme.captionSize
        font.weight: Font.DemiBold
        wrapMode: Text.NoWrap
    }
}
