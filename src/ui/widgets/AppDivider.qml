import QtQuick
import Palvora.Theme

Rectangle {

    implicitHeight: 1
    color: Theme.border
}
