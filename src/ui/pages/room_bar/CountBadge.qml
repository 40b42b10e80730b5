import QtQuick
import Palvora.Widgets

AppBadge {
    required property int count

    text: count > 99 ? "99+" : count
    tone: AppBadge.Count
    visible: count > 0
    Accessible.ignored: true
}
