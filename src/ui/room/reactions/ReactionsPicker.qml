import QtQuick
import Palvora.Pages.RoomReactions
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// Twelve emoji to send, and the own hand.
AnchoredPopup {
    id: picker

    property alias meetingId: reactions.meetingId

    above: true
    gap: 12
    padding: Theme.spaceM
    x: Math.max(8, Math.min(window.width - width - 8, anchor.x + (anchor.width - width) / 2))

    readonly property ReactionsModel model: ReactionsModel {
        id: reactions
    }

    contentItem: MenuKeys {
        implicitWidth: 264
        implicitHeight: content.implicitHeight
        focus: true
        Accessible.role: Accessible.PopupMenu
        Accessible.name: Texts.room_react

        Column {
            id: content
            width: parent.width
            spacing: Theme.spaceS

            AppText {
                width: parent.width
                text: reactions.enabled ? Texts.room_react : Texts.room_reactionsOffHint
                soft: true
                horizontalAlignment: Text.AlignHCenter
            }
            Grid {
                columns: 6
                visible: reactions.enabled

                Repeater {
                    model: reactions.choices
                    EmojiButton {
                        required property string modelData
                        text: modelData
                        onClicked: {
                            picker.close();
                            reactions.send(text);
                        }
                    }
                }
            }
            AppDivider { width: parent.width }
            MenuRow {
                width: parent.width
                iconName: reactions.handRaised ? "hand-palm-fill" : "hand-palm"
                text: reactions.handRaised ? Texts.room_lowerHand : Texts.room_raiseHand
                highlighted: true
                onClicked: {
                    picker.close();
                    reactions.toggleHand();
                }
            }
        }
    }
}
