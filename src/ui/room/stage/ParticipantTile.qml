import QtQuick
import Palvora.Media
import Palvora.Pages.RoomStage
import Palvora.ParticipantMenu
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// One person of the meeting: his camera, or his picture or initial while there is none, and what is
// to know about him.
GlidingItem {
    id: tile

    required property string sid
    required property string identity
    required property string name
    required property string pictureUrl
    required property bool isLocal
    required property bool isPhone
    required property bool muted
    required property bool encrypted
    required property bool speaking
    required property bool handRaised
    required property bool pinned
    required property bool fitFlipped
    required property videoSource video
    required property real videoAspect
    required property string reactionId
    required property string reaction

    required property string meetingId
    property bool wide: true
    property bool localIsMirrored: true

    readonly property string shownName: name || Texts.room_participant
    readonly property string label: isLocal ? Texts.room_youLabel(shownName) : shownName
    readonly property real inset: wide ? 6 : 4
    readonly property alias menuOpen: dots.menuOpen

    // Most people only listen.
    property bool hasSpoken: false
    onSpeakingChanged: if (speaking) hasSpoken = true
    Component.onCompleted: hasSpoken = speaking

    signal fitToggled()
    signal unpinned()

    Accessible.role: Accessible.Grouping
    Accessible.name: [label, speaking && Texts.room_speaking, encrypted && Texts.room_tileEncrypted].filter(Boolean).join(", ")

    // Beside a picture that does not fill the tile. Everything else covers it and would only cost.
    Rectangle {
        anchors.fill: parent
        visible: picture.hasPicture && picture.fillMode === VideoView.Fit
        radius: Theme.radiusCard
        color: Theme.roomTile
        border.width: 1
        border.color: Theme.colorHairline
    }
    Loader {
        anchors.fill: parent
        active: !picture.hasPicture
        sourceComponent: TilePlaceholder {
            name: tile.shownName
            identity: tile.identity
            pictureUrl: tile.pictureUrl
            isPhone: tile.isPhone
            covered: nameLabel.height + nameLabel.anchors.bottomMargin + (secret.active ? secret.height + Theme.spaceXs : 0)
        }
    }
    VideoView {
        id: picture
        anchors.fill: parent
        radius: Theme.radiusCard
        source: tile.video
        mirrored: tile.isLocal && tile.localIsMirrored
        fillMode: VideoFitRule.choose(pictureSize, tile.videoAspect, Qt.size(tile.place.width, tile.place.height), tile.fitFlipped)

        TapHandler {
            enabled: picture.hasPicture
            onDoubleTapped: tile.fitToggled()
        }
    }
    Loader {
        anchors.fill: parent
        z: 1
        active: tile.hasSpoken
        sourceComponent: SpeakingRing {
            speaking: tile.speaking
        }
    }

    NameLabel {
        id: nameLabel
        anchors.left: parent.left
        anchors.bottom: parent.bottom
        anchors.leftMargin: tile.wide ? 7 : 4
        anchors.bottomMargin: tile.wide ? 10 : 6
        maximumWidth: tile.width - (tile.wide ? 17 : 8)
        name: tile.label
        muted: tile.muted
        speaking: tile.speaking
        handRaised: tile.handRaised && !tile.wide
    }
    Loader {
        id: secret
        anchors.horizontalCenter: parent.horizontalCenter
        anchors.bottom: nameLabel.top
        anchors.bottomMargin: Theme.spaceXs
        width: parent.width - 2 * tile.inset
        active: tile.encrypted
        sourceComponent: AppText {
            text: Texts.room_tileEncrypted
            color: Theme.colorInk
            font.pixelSize: tile.width < 240 ? Theme.tinySize : Theme.captionSize
            horizontalAlignment: Text.AlignHCenter
            maximumLineCount: tile.height < 110 ? 1 : 3
            elide: Text.ElideRight
        }
    }
    Row {
        anchors.left: parent.left
        anchors.top: parent.top
        anchors.margins: tile.inset
        spacing: Theme.spaceXs

        Loader {
            active: tile.pinned
            visible: active
            sourceComponent: UnpinButton {
                onClicked: tile.unpinned()
            }
        }
        Loader {
            active: tile.reaction !== ""
            visible: active
            sourceComponent: ReactionBadge {
                reactionId: tile.reactionId
                emoji: tile.reaction
            }
        }
    }
    Row {
        anchors.right: parent.right
        anchors.top: parent.top
        anchors.margins: tile.inset
        spacing: Theme.spaceXs

        Loader {
            active: tile.handRaised && tile.wide
            visible: active
            sourceComponent: HandSign {}
        }
        ParticipantMenuButton {
            id: dots
            meetingId: tile.meetingId
            identity: tile.identity
            name: tile.shownName
        }
    }
}
