import QtQuick
import Palvora.Navigation
import Palvora.Theme

// The open pages, one above the other. Those below keep their state but are neither drawn nor
// reached by the keyboard.
FocusScope {
    id: stack

    // The page on top.
    property Item page

    Repeater {
        id: pages
        model: Navigator.pages

        PageHost {
            id: page
            required property int index
            required property string name
            readonly property bool onTop: index === pages.count - 1

            Binding {
                target: stack
                property: "page"
                value: page.page
                when: page.onTop
                restoreMode: Binding.RestoreNone
            }

            anchors.fill: parent
            visible: onTop
            enabled: onTop
            focus: onTop
            opacity: 0
            Component.onCompleted: opacity = 1
            Behavior on opacity {
                NumberAnimation { duration: Theme.quick; easing.type: Easing.OutCubic }
            }
        }
    }
}
