import QtQuick
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

Window {
    id: window

    required property string part
    property string section
    property bool dark: true

    visible: true
    LayoutMirroring.enabled: Texts.rightToLeft
    LayoutMirroring.childrenInherit: true
    color: dark ? Theme.room : Theme.page

    Item {
        id: page
        anchors.fill: parent
        Theme.ofMeeting: window.dark

        Loader {
            anchors.right: parent.right
            width: Math.min(360, parent.width)
            height: parent.height
            focus: true
            Component.onCompleted: {
                if (window.part === "DeviceSettings")
                    return;
                const inputs = { meetingId: "m1" };
                if (window.section !== "")
                    inputs.wish = { what: window.section };
                setSource("qrc:/qt-project.org/imports/Palvora/Pages/RoomPanels/" + window.part + ".qml", inputs);
            }
        }
        AppOverlay {
            page: page
        }
    }
}
