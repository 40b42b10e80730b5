import QtQuick
import QtQuick.Templates as T
import Palvora.Pages.Room
import Palvora.Theme
import Palvora.Widgets

// The panel of a narrow window: it comes up from the bottom and can be pulled down again.
AppPopup {
    id: sheet

    required property int panel
    required property url source
    required property var inputs
    // The small window has no place for it: it comes back as it was with the large one.
    property bool away: false
    property real slide: 0
    readonly property alias inSight: panelPlace.inSight

    signal closeRequested()

    Theme.ofMeeting: true
    padding: 0
    showsPage: true
    // Only the upper corners are seen.
    bottomInset: -Theme.radiusSheet
    width: parent ? parent.width : 0
    // As high as its panel, if that knows how high it is.
    height: Math.round(Math.min(highest, panelPlace.implicitHeight > 0 ? panelPlace.implicitHeight + 20 : highest))
    readonly property real highest: parent ? parent.height * 0.9 : 0
    y: parent ? parent.height - height + slide : 0
    visible: !away
    onClosed: if (!away) closeRequested()

    T.Overlay.modal: Rectangle {
        color: Theme.scrim
    }
    background: Rectangle {
        radius: Theme.radiusSheet
        color: Theme.page
    }
    contentItem: Item {
        Item {
            id: grip
            width: parent.width
            height: 20

            Rectangle {
                anchors.horizontalCenter: parent.horizontalCenter
                y: 8
                width: 40
                height: 4
                radius: 2
                color: Theme.colorDisc
            }
            DragHandler {
                target: null
                onActiveTranslationChanged: if (active) sheet.slide = Math.max(0, activeTranslation.y)
                onActiveChanged: {
                    if (!active && sheet.slide > sheet.height / 4)
                        sheet.close();
                    else if (!active)
                        sheet.slide = 0;
                }
            }
        }
        PanelHost {
            id: panelPlace
            anchors.fill: parent
            anchors.topMargin: grip.height
            focus: true
            source: sheet.source
            inputs: sheet.inputs
            onCloseRequested: sheet.close()
        }
    }
    enter: Transition {
        // It may come back while it still fades.
        NumberAnimation { property: "opacity"; to: 1; duration: Theme.normal }
        NumberAnimation { property: "slide"; from: 300; to: 0; duration: Theme.slow; easing.type: Easing.OutCubic }
    }
}
