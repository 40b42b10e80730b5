import QtQuick
import Palvora.Theme

Item {
    implicitHeight: 9
    Accessible.role: Accessible.Separator

    AppDivider {
        anchors.verticalCenter: parent.verticalCenter
        width: parent.width
        color: Theme.popupBorder
    }
}
