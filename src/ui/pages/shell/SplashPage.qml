import QtQuick
import Palvora.Frames
import Palvora.Pages.Shell
import Palvora.Theme
import Palvora.Widgets

// What one sees while the stored session is looked up.
PlainPage {
    id: page
    readonly property bool wide: Theme.wide

    title: Window.window?.title ?? ""

    Rectangle {
        anchors.fill: parent
        color: Theme.surface
    }
    SplashModel {
        id: splash
    }
    Connections {
        target: page.Window.window
        function onFrameSwapped() {
            enabled = false;
            splash.firstFrame();
        }
    }

    Picture {
        anchors.centerIn: parent
        visible: page.wide
        asset: "assets/brand/login_logo.svg"
        height: 51
    }
    Column {
        anchors.centerIn: parent
        visible: !page.wide
        spacing: Theme.spaceXl

        Picture {
            anchors.horizontalCenter: parent.horizontalCenter
            asset: "assets/brand/logomark.svg"
            height: 110
        }
        Picture {
            anchors.horizontalCenter: parent.horizontalCenter
            asset: "assets/brand/wordmark.svg"
            width: 141.6
        }
    }
}
