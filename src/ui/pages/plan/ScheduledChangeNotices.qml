import QtQuick
import Palvora.Pages.Plan
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// What the next period will change, with the way back.
Column {
    id: notices

    required property SubscriptionModel plan

    spacing: Theme.spaceM
    visible: plan.ending !== "" || plan.reducing !== ""

    component Notice: Rectangle {
        id: notice

        required property string text
        required property string action
        readonly property bool stacked: width < 520

        signal chosen()

        width: notices.width
        height: stacked ? line.height + button.height + 2 * Theme.spaceM + Theme.spaceS
                        : Math.max(line.height, button.height) + 2 * Theme.spaceM
        radius: Theme.radiusCard
        color: Theme.warningSoft
        visible: text !== ""
        Spoken.news: text

        Icon {
            id: sign
            anchors.left: parent.left
            anchors.leftMargin: Theme.spaceL
            anchors.verticalCenter: line.verticalCenter
            name: "calendar-check"
            color: Theme.warning
        }
        AppText {
            id: line
            anchors.left: sign.right
            anchors.leftMargin: Theme.spaceM
            anchors.right: notice.stacked ? parent.right : button.left
            anchors.rightMargin: Theme.spaceL
            y: notice.stacked ? Theme.spaceM : (notice.height - height) / 2
            text: notice.text
        }
        AppButton {
            id: button
            anchors.right: parent.right
            anchors.rightMargin: Theme.spaceM
            anchors.bottom: parent.bottom
            anchors.bottomMargin: Theme.spaceM
            kind: AppButton.Secondary
            compact: true
            text: notice.action
            enabled: !notices.plan.busy
            onClicked: notice.chosen()
        }
    }

    Notice {
        text: notices.plan.ending
        action: Texts.manage_resume
        onChosen: notices.plan.resume()
    }
    Notice {
        text: notices.plan.reducing
        action: Texts.manage_withdraw
        onChosen: notices.plan.withdraw()
    }
}
