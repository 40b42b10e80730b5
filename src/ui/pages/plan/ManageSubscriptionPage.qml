import QtQuick
import Palvora.Forms
import Palvora.Frames
import Palvora.Pages.Plan
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// Pays for fewer hosts, or gives the plan up, from the next period on.
PageFrame {
    id: page

    title: Texts.manage_title
    home: "/plan-subscription"
    loading: paid.loading
    failure: paid.failure
    onRetried: paid.reload()
    empty: !paid.running
    emptyIcon: "package"
    emptyTitle: Texts.manage_refusedNoPaidPeriod

    function ask(file: string) {
        Modals.show(Qt.resolvedUrl(file), { planName: paid.planName, hosts: paid.hosts, periodEnd: paid.periodEnd }, undefined);
    }

    SubscriptionModel { id: paid }

    Column {
        width: parent.width
        spacing: Theme.spaceXl

        ScheduledChangeNotices {
            width: parent.width
            plan: paid
        }
        ErrorBanner {
            width: parent.width
            text: paid.error
        }
        SectionCard {
            title: Texts.manage_itemsTitle
            note: Texts.manage_itemsBody

            FormRow {
                width: parent.width
                horizontalPadding: Theme.spaceL
                text: Texts.plan_licensedHosts
                note: paid.hostsLine

                AppButton {
                    kind: AppButton.Secondary
                    compact: true
                    text: Texts.manage_removeReduce
                    enabled: paid.hosts > 1 && paid.ending === ""
                    onClicked: page.ask("ReduceHostsDialog.qml")
                }
            }
        }
        SectionCard {
            FormRow {
                width: parent.width
                horizontalPadding: Theme.spaceL
                verticalPadding: Theme.spaceL
                text: Texts.manage_unsubscribeTitle
                note: paid.ending !== "" ? paid.ending : Texts.manage_unsubscribeBody

                AppButton {
                    kind: AppButton.Danger
                    compact: true
                    text: Texts.manage_unsubscribe
                    visible: paid.ending === ""
                    onClicked: page.ask("UnsubscribeDialog.qml")
                }
            }
        }
        Column {
            width: parent.width
            spacing: Theme.spaceS

            AppText {
                width: parent.width
                text: Texts.manage_notesTitle
                font.pixelSize: Theme.labelSize
                font.weight: Font.DemiBold
                Accessible.role: Accessible.Heading
                Accessible.name: text
            }
            Repeater {
                model: [Texts.manage_note1, Texts.manage_note2, Texts.manage_note3, Texts.manage_note4]
                BulletLine {}
            }
        }
        Column {
            width: parent.width
            spacing: Theme.spaceXs

            AppText {
                width: parent.width
                text: Texts.manage_helpTitle
                font.pixelSize: Theme.labelSize
                font.weight: Font.DemiBold
                Accessible.role: Accessible.Heading
                Accessible.name: text
            }
            AppText {
                width: parent.width
                text: Texts.manage_helpBody
                soft: true
            }
        }
        AppButton {
            anchors.left: parent.left
            kind: AppButton.Neutral
            compact: true
            text: Texts.purchase_back
            onClicked: page.leave()
        }
    }
}
