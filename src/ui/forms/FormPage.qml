import QtQuick
import Palvora.Frames
import Palvora.Theme
import Palvora.Widgets

// The frame of a page with a form: logo, title, the content, what stands below it. It scrolls when
// the window is too low, and follows the keyboard.
FocusScope {
    id: shell

    focus: true
    Accessible.role: Accessible.Pane
    Accessible.name: title

    // What one comes to: screen readers say it.
    required property string title
    // Whether it stands above the content.
    property bool titled: true
    property bool logo: true
    property real logoGap: wide && !low ? 48 : 24
    // The content stands in a box.
    property bool framed: !wide
    property real maximumWidth: 420
    default property alias content: body.data
    property alias footer: below.data

    // Enter where no control wanted it. After Unasked.begin() none counts until the user has seen
    // the page. Its buttons do not wait: one goes to them first.
    signal submitted()
    readonly property bool tooEarly: Unasked.fresh
    Unasked.keys: false
    Unasked.mouse: false

    readonly property bool wide: Theme.wide
    // Less air, so that the form still fits.
    readonly property bool low: height < 700
    readonly property real margin: low ? 20 : 40

    Keys.onReturnPressed: if (!tooEarly) submitted()
    Keys.onEnterPressed: if (!tooEarly) submitted()

    Rectangle {
        anchors.fill: parent
        color: Theme.surface
    }
    PageScroll {
        id: view

        anchors.fill: parent
        contentHeight: Math.max(height, column.height + 2 * shell.margin)

        Column {
            id: column

            x: 24
            y: Math.max(shell.margin, (view.height - height) / 2)
            width: view.width - 48

            Picture {
                anchors.horizontalCenter: parent.horizontalCenter
                asset: "assets/brand/login_logo.svg"
                height: 51
                visible: shell.logo
            }
            Item {
                width: 1
                height: shell.logoGap
                visible: shell.logo
            }
            AppText {
                width: parent.width
                bottomPadding: Theme.spaceXl
                visible: shell.titled
                text: shell.title
                font.pixelSize: Theme.displaySize
                font.weight: Font.Bold
                lineHeight: 1.2
                horizontalAlignment: Text.AlignHCenter
                Accessible.role: Accessible.Heading
                Accessible.name: text
            }
            Rectangle {
                anchors.horizontalCenter: parent.horizontalCenter
                width: Math.min(parent.width, shell.maximumWidth)
                height: body.height + 2 * body.y
                radius: 24
                color: shell.framed ? Theme.page : "transparent"
                border.width: shell.framed ? 1 : 0
                border.color: Theme.border

                Column {
                    id: body
                    x: shell.framed ? Math.min(24, parent.width / 16) : 0
                    y: shell.framed ? 24 : 0
                    width: parent.width - 2 * x
                }
            }
            Column {
                id: below
                anchors.horizontalCenter: parent.horizontalCenter
                width: Math.min(parent.width, shell.maximumWidth)
                topPadding: shell.low ? 20 : 32
                spacing: Theme.spaceL
                visible: children.length > 0
            }
        }
    }
}
