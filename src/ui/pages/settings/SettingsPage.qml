import QtQuick
import Palvora.Frames
import Palvora.Pages.Settings
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// All settings behind tabs. `tab` is the one a link asks for.
PlainPage {
    id: page

    title: Texts.settingsTitle

    property string tab

    readonly property real margin: Theme.wide ? Theme.spaceXxl : Theme.spaceL
    readonly property var tabs: [
        { slug: "general", text: Texts.settings_tabGeneral, file: "GeneralTab" },
        { slug: "audio-video", text: Texts.settings_tabAudioVideo, file: "AudioVideoTab" },
        { slug: "display", text: Texts.settings_tabDisplayControls, file: "DisplayControlsTab" },
        { slug: "recording", text: Texts.settings_tabRecording, file: "RecordingTranscriptTab" },
        { slug: "screen-sharing", text: Texts.settings_tabScreenSharing, file: "ScreenSharingTab" },
        { slug: "security", text: Texts.settings_tabSecurity, file: "SecurityTab" }
    ]

    Rectangle {
        anchors.fill: parent
        color: Theme.page
    }
    PageHeading {
        id: heading
        x: page.margin
        y: Theme.spaceXl
        width: parent.width - 2 * x
        title: page.title
    }
    AppTabs {
        id: tabs
        anchors.top: heading.bottom
        anchors.topMargin: Theme.spaceM
        x: page.margin
        width: parent.width - 2 * x
        labels: page.tabs.map(one => one.text)
        currentIndex: Math.max(0, page.tabs.findIndex(one => one.slug === page.tab))
    }
    SettingsScroll {
        anchors.top: tabs.bottom
        anchors.bottom: parent.bottom
        width: parent.width
        margin: page.margin

        SettingsFailure {}
        Loader {
            width: parent.width
            source: page.tabs[tabs.currentIndex].file + ".qml"
        }
    }
}
