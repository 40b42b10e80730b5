import QtQuick
import Palvora.ScreenShare
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// Which screen or window is shared. Answers with the model's choice.
Item {
    id: picker

    readonly property real maximumWidth: 700

    signal finished(var answer)

    width: parent ? parent.width : 652
    height: Math.min(472, Window.height - 96)
    Accessible.role: Accessible.Dialog
    Accessible.name: Texts.room_chooseWhatToShare

    ScreenPickerModel { id: offered }

    Item {
        id: header
        width: parent.width
        height: 36

        Icon {
            id: glyph
            anchors.left: parent.left
            anchors.verticalCenter: parent.verticalCenter
            name: "monitor-arrow-up"
            color: Theme.primary
        }
        AppText {
            anchors.left: glyph.right
            anchors.leftMargin: Theme.spaceM
            anchors.right: buttons.left
            anchors.verticalCenter: parent.verticalCenter
            text: Texts.room_chooseWhatToShare
            font.pixelSize: Theme.titleSize
            font.weight: Font.DemiBold
            elide: Text.ElideRight
            wrapMode: Text.NoWrap
        }
        Row {
            id: buttons
            anchors.right: parent.right
            anchors.verticalCenter: parent.verticalCenter
            spacing: Theme.spaceXs
            AppIconButton {
                iconName: "arrow-clockwise"
                text: Texts.room_refreshSources
                onClicked: offered.refresh()
            }
            AppIconButton {
                iconName: "x"
                text: Texts.commonClose
                onClicked: picker.finished(undefined)
            }
        }
    }
    AppTabs {
        id: tabs
        anchors.top: header.bottom
        anchors.topMargin: Theme.spaceXs
        width: parent.width
        labels: [Texts.room_screens, Texts.room_apps]
        counts: [offered.screens.count, offered.windows.count]
        onChosen: index => offered.showsWindows = index === 1
        Component.onCompleted: currentIndex = offered.showsWindows ? 1 : 0
    }
    Item {
        anchors.top: tabs.bottom
        anchors.bottom: footer.top
        anchors.bottomMargin: Theme.spaceL
        width: parent.width

        LoadingStateView {
            anchors.fill: parent
            title: Texts.room_loadingSources
            visible: offered.loading
        }
        ErrorStateView {
            anchors.fill: parent
            title: Texts.room_couldNotLoadSources
            actionLabel: Texts.commonRetry
            visible: offered.failed
            onAction: offered.refresh()
        }
        SourceGrid {
            sources: offered
            model: offered.screens
            columns: picker.width < 480 ? 1 : 2
            emptyText: Texts.room_noScreensFound
            visible: !offered.showsWindows && !offered.loading && !offered.failed
        }
        SourceGrid {
            sources: offered
            model: offered.windows
            columns: picker.width < 480 ? 2 : 3
            emptyText: Texts.room_noRunningApps
            visible: offered.showsWindows && !offered.loading && !offered.failed
        }
    }
    Row {
        id: footer
        anchors.bottom: parent.bottom
        anchors.right: parent.right
        spacing: Theme.spaceM
        AppModalSecondaryButton {
            onClicked: picker.finished(undefined)
        }
        AppModalPrimaryButton {
            text: Texts.room_share
            iconName: "monitor-arrow-up"
            fill: Theme.primary
            fillInk: Theme.primaryInk
            enabled: offered.answer !== undefined
            onClicked: picker.finished(offered.answer)
        }
    }
}
