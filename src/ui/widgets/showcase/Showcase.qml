import QtQuick
import QtQuick.Templates as T
import Palvora.Texts
import Palvora.Theme
import Palvora.Showcase
import Palvora.Widgets

// Every part twice, in the light and in the dark theme.
Window {
    id: window

    required property string part
    required property string theme
    required property int scroll
    required property string show

    visible: true
    color: Theme.page
    LayoutMirroring.enabled: Texts.rightToLeft
    LayoutMirroring.childrenInherit: true
    title: Texts.appTitle("Palvora")

    readonly property list<string> parts: ["controls", "lists", "forms", "pickers"]

    Item {
        anchors.fill: parent

        AppTabs {
            id: tabs
            x: Theme.spaceXxl
            width: parent.width - 2 * x
            labels: window.parts
            currentIndex: window.parts.indexOf(window.part)
        }
        Flickable {
            anchors.top: tabs.bottom
            anchors.bottom: parent.bottom
            width: parent.width
            contentHeight: halves.height
            onContentHeightChanged: contentY = Math.max(0, Math.min(window.scroll, contentHeight - height))
            T.ScrollBar.vertical: AppScrollBar {}

            Row {
                id: halves
                width: parent.width

                Repeater {
                    id: pages
                    model: window.theme === "both" ? ["light", "dark"] : [window.theme]

                    Rectangle {
                        id: half
                        required property string modelData
                        required property int index

                        Theme.ofMeeting: modelData === "dark"
                        width: halves.width / pages.count
                        height: page.height + 2 * Theme.spaceXxl
                        color: Theme.page

                        Loader {
                            id: page
                            x: Theme.spaceXxl
                            y: Theme.spaceXxl
                            width: parent.width - 2 * Theme.spaceXxl
                            sourceComponent: [controls, lists, forms, pickers][tabs.currentIndex]
                        }
                        Component {
                            id: controls
                            ShowcasePage { show: half.index === 0 ? window.show : "" }
                        }
                        Component {
                            id: lists
                            ShowcaseLists {}
                        }
                        Component {
                            id: forms
                            ShowcaseForms {}
                        }
                        Component {
                            id: pickers
                            ShowcasePickers { show: half.index === 0 ? window.show : "" }
                        }
                    }
                }
            }
        }
        AppOverlay {
            page: pages.count > 0 ? pages.itemAt(0) : null
        }
    }
}
