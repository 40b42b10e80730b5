import QtQuick
import Palvora.Frames
import Palvora.Model
import Palvora.Navigation
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// The frame of a page with a title: a bar with Back, and below it the content. As long as there is
// none, it says why. Escape leads back, too.
//
//   PageFrame {
//       title: Texts.recent_title
//       list: model
//       emptyTitle: Texts.recentNoRecent
//
//       Column { width: parent.width … }
//   }
FocusScope {
    id: frame

    required property string title
    // The inside of a dialog over a wide window: see Navigator.open().
    property bool inDialog: false
    readonly property bool fillsDialog: inDialog
    // Whether one may leave.
    property bool closable: true
    // Something would be lost: Back, the cross and Escape ask first.
    property bool unsaved: false
    // Where Back leads when no page lies below; without it there is no Back then.
    property string home
    // Stands at the end of the bar.
    property alias tools: tools.data

    // Stays in sight below the content.
    property alias footer: foot.data

    // The content grows downwards and scrolls. Otherwise it fills the page: for lists and panes,
    // which scroll by themselves.
    property bool scrolling: true
    property real maximumWidth: 720
    // Whether the content takes presses and keys.
    property bool usable: true
    property real margin: Theme.wide ? Theme.spaceXl : Theme.spaceL
    default property alias content: body.data

    // The list that the page is there for: it says all that follows.
    property ListPageModel list
    // The first load; later ones leave the content where it is.
    property bool loading: list?.loading ?? false
    // Why there is no content; Retry stands below it.
    property string failure: list?.failure ?? ""
    readonly property bool failed: list?.failed ?? failure !== ""
    property bool empty: list?.empty ?? false
    property string emptyIcon: "tray"
    property string emptyTitle
    property string emptyText
    property string emptyAction

    signal retried()
    onRetried: list?.reload()
    signal emptyActionChosen()

    readonly property bool hasContent: !loading && !failed && !empty
    readonly property bool canLeave: closable && (inDialog || Navigator.canGoBack || home !== "")

    // The dialog's end.
    signal finished(var answer)

    // `answer` is for whoever opened the page.
    function leave(answer: var) {
        if (inDialog)
            finished(answer);
        else if (Navigator.canGoBack)
            Navigator.back(answer);
        else if (home !== "")
            Navigator.go(home);
    }

    function askToLeave() {
        Modals.leave(unsaved, () => leave());
    }

    focus: true
    Accessible.role: inDialog ? Accessible.Dialog : Accessible.Pane
    Accessible.name: title
    width: parent ? parent.width : 0
    height: inDialog ? Math.max(420, Math.min(820, 0.9 * Window.height)) : parent ? parent.height : 0
    implicitHeight: height
    Keys.onEscapePressed: event => {
        event.accepted = canLeave;
        if (canLeave)
            askToLeave();
    }
    Keys.onBackPressed: event => {
        event.accepted = canLeave;
        if (canLeave)
            askToLeave();
    }

    Rectangle {
        anchors.fill: parent
        color: Theme.page
        visible: !frame.inDialog
    }
    Rectangle {
        id: bar

        width: parent.width
        height: 56
        color: frame.inDialog ? "transparent" : Theme.surface

        AppIconButton {
            id: back
            anchors.left: parent.left
            anchors.leftMargin: Theme.spaceS
            anchors.verticalCenter: parent.verticalCenter
            visible: frame.canLeave && !frame.inDialog
            iconName: "arrow-left"
            text: Texts.commonBack
            tint: Theme.text
            onClicked: frame.askToLeave()
        }
        AppText {
            // In the middle of the page where it has room there, otherwise in what the buttons leave.
            readonly property real before: (back.visible ? back.width : 0) + 2 * Theme.spaceS
            readonly property real after: tools.width + (cross.visible ? cross.width + Theme.spaceM : 0) + 2 * Theme.spaceS
            readonly property real wider: Math.max(before, after)
            readonly property bool centred: implicitWidth <= parent.width - 2 * wider

            anchors.left: parent.left
            anchors.leftMargin: centred ? wider : before
            anchors.right: parent.right
            anchors.rightMargin: centred ? wider : after
            height: parent.height
            text: frame.title
            font.pixelSize: Theme.titleSize
            font.weight: Font.DemiBold
            horizontalAlignment: Text.AlignHCenter
            maximumLineCount: 2
            elide: Text.ElideRight
            Accessible.role: Accessible.Heading
            Accessible.name: text
        }
        Row {
            id: tools
            anchors.right: cross.visible ? cross.left : parent.right
            anchors.rightMargin: Theme.spaceS
            anchors.verticalCenter: parent.verticalCenter
            spacing: Theme.spaceXs
        }
        AppIconButton {
            id: cross
            anchors.right: parent.right
            anchors.rightMargin: Theme.spaceM
            anchors.verticalCenter: parent.verticalCenter
            visible: frame.canLeave && frame.inDialog
            iconName: "x"
            iconSize: 16
            text: Texts.commonClose
            onClicked: frame.askToLeave()
        }
        AppDivider {
            width: parent.width
            anchors.bottom: parent.bottom
        }
    }
    PageScroll {
        id: view

        anchors.top: bar.bottom
        anchors.bottom: foot.top
        width: parent.width
        visible: frame.hasContent
        // Until it is in sight the page has the keyboard, and says its name.
        enabled: visible && frame.usable
        clip: true
        contentHeight: frame.scrolling ? body.height + 2 * frame.margin : height
        interactive: frame.scrolling && contentHeight > height

        Item {
            id: body
            x: (view.width - width) / 2
            y: frame.scrolling ? frame.margin : 0
            width: frame.scrolling ? Math.min(view.width - 2 * frame.margin, frame.maximumWidth) : view.width
            height: frame.scrolling ? childrenRect.height : view.height
        }
    }
    Item {
        id: foot
        anchors.bottom: parent.bottom
        width: parent.width
        height: childrenRect.height
        visible: frame.hasContent
    }
    Loader {
        anchors.fill: view
        active: !frame.hasContent
        sourceComponent: frame.failed ? reason : frame.loading ? waiting : nothing
    }
    Component {
        id: waiting
        LoadingStateView {
            title: Texts.commonLoading
        }
    }
    Component {
        id: reason
        ErrorStateView {
            title: frame.failure
            actionLabel: Texts.commonRetry
            onAction: frame.retried()
        }
    }
    Component {
        id: nothing
        EmptyStateView {
            iconName: frame.emptyIcon
            title: frame.emptyTitle
            message: frame.emptyText
            actionLabel: frame.emptyAction
            onAction: frame.emptyActionChosen()
        }
    }
}
