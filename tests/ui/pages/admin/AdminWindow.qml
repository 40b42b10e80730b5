import QtQuick
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// One page for administrators, whether or not an address of the program leads to it: "Admin/AdminHomePage".
Window {
    id: window

    property string page

    visible: true
    LayoutMirroring.enabled: Texts.rightToLeft
    LayoutMirroring.childrenInherit: true
    color: Theme.page

    Loader {
        anchors.fill: parent
        focus: true
        source: window.page !== "" ? "qrc:/qt-project.org/imports/Palvora/Pages/" + window.page + ".qml" : ""
    }
    AppOverlay {
        anchors.fill: parent
    }
}
