import QtQuick
import Palvora.Theme
import Palvora.Widgets

AppBadge {
    required property int count
    // Asks to be looked at; other counts only inform.
    property bool urgent: true

    text: count > 99 ? "99+" : count
    tone: AppBadge.Count
    color: urgent ? Theme.error : Theme.borderStrong
    visible: count > 0
    Accessible.ignored: true
}
