import QtQuick
import Palvora.Forms
import Palvora.Frames
import Palvora.Pages.Shell
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// Where to get the program for every device.
PlainPage {
    id: page
    readonly property bool wide: Theme.wide

    title: Texts.download_title(downloads.appName)

    Rectangle {
        anchors.fill: parent
        color: Theme.surface
    }
    DownloadModel {
        id: downloads
    }

    function labelOf(key: string): string {
        const labels = {
            windows: Texts.download_windows, macos: Texts.download_macos, linux: Texts.download_linux,
            android: Texts.download_android, ios: Texts.download_ios
        };
        return labels[key] ?? key;
    }

    Flickable {
        anchors.fill: parent
        contentHeight: column.height
        boundsBehavior: Flickable.StopAtBounds

        Column {
            id: column
            anchors.horizontalCenter: parent.horizontalCenter
            width: Math.min(640, page.width)
            padding: Theme.spaceXl
            topPadding: Theme.spacePage
            bottomPadding: Theme.spacePage
            readonly property real inner: width - 48

            Picture {
                anchors.horizontalCenter: parent.horizontalCenter
                asset: "assets/brand/hlogo.svg"
                height: 44
            }
            AppText {
                width: column.inner
                topPadding: Theme.spaceXl
                text: page.title
                font.pixelSize: 20
                font.weight: Font.DemiBold
                horizontalAlignment: Text.AlignHCenter
            }
            AppText {
                width: column.inner
                topPadding: Theme.spaceS
                bottomPadding: Theme.spaceXl
                text: Texts.download_subtitle
                soft: true
                horizontalAlignment: Text.AlignHCenter
            }
            Spinner {
                anchors.horizontalCenter: parent.horizontalCenter
                visible: downloads.loading
                size: 32
            }
            Box {
                visible: !downloads.loading && downloads.platforms.length === 0
                height: notice.implicitHeight + 48
                AppText {
                    id: notice
                    anchors.centerIn: parent
                    width: parent.width - 48
                    text: downloads.failed ? Texts.download_unavailable : Texts.download_none
                    soft: true
                    horizontalAlignment: Text.AlignHCenter
                }
            }
            Column {
                width: column.inner
                spacing: Theme.spaceM

                Repeater {
                    model: downloads.platforms

                    Box {
                        id: row
                        required property var modelData
                        height: (page.wide ? 42 : 42 + 16 + 42) + 32

                        Icon {
                            id: sign
                            x: LayoutMirroring.enabled ? parent.width - width - 16 : 16
                            y: 21
                            name: row.modelData.icon
                            size: 32
                        }
                        Column {
                            anchors.left: sign.right
                            anchors.leftMargin: Theme.spaceL
                            anchors.verticalCenter: sign.verticalCenter
                            width: parent.width - 80 - (page.wide ? 176 : 0)
                            AppText {
                                width: parent.width
                                text: page.labelOf(row.modelData.key)
                                font.pixelSize: 15
                                font.weight: Font.Medium
                            }
                            AppText {
                                width: parent.width
                                visible: row.modelData.version !== ""
                                text: Texts.download_version(row.modelData.version)
                                soft: true
                                font.pixelSize: Theme.smallSize
                            }
                        }
                        FormButton {
                            flat: true
                            anchors.right: parent.right
                            anchors.bottom: parent.bottom
                            anchors.margins: Theme.spaceL
                            width: page.wide ? 160 : parent.width - 32
                            implicitHeight: 42
                            radius: 11
                            text: Texts.download_action
                            onClicked: downloads.download(row.modelData.url)
                        }
                    }
                }
            }
        }
    }

    component Box: Rectangle {
        width: column.inner
        radius: Theme.radiusCard
        color: Theme.page
        border.color: Theme.border
    }
}
