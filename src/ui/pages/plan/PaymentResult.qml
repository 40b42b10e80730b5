import QtQuick
import Palvora.Forms
import Palvora.Navigation
import Palvora.Pages.Plan
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// What has become of a payment, and the ways on.
Column {
    id: result

    required property string order

    // There is a purchase to go back to, as long as it is not paid.
    property bool canReturn: false

    // The same purchase shall be tried again; the link leads to it.
    signal repeated(string link)

    topPadding: Theme.spaceXxl
    spacing: Theme.spaceXl

    PaymentModel {
        id: payment
        order: result.order
    }

    Loader {
        anchors.horizontalCenter: parent.horizontalCenter
        sourceComponent: payment.waiting ? wheel : sign
    }
    Component {
        id: wheel
        Spinner { size: 48 }
    }
    Component {
        id: sign
        StatusSign {
            name: payment.icon
            tint: ({ success: Theme.success, warning: Theme.warning, danger: Theme.error })[payment.tone] ?? Theme.primary
        }
    }
    Column {
        anchors.horizontalCenter: parent.horizontalCenter
        width: Math.min(480, parent.width)
        spacing: Theme.spaceS

        AppText {
            width: parent.width
            text: payment.title
            font.pixelSize: Theme.headingSize
            font.weight: Font.Bold
            horizontalAlignment: Text.AlignHCenter
            Spoken.news: text + "\n" + payment.text
        }
        AppText {
            width: parent.width
            text: payment.text
            visible: text !== ""
            soft: true
            lineHeight: Theme.lineHeight
            horizontalAlignment: Text.AlignHCenter
        }
        AppText {
            width: parent.width
            text: payment.reference
            visible: text !== ""
            soft: true
            font.pixelSize: Theme.smallSize
            horizontalAlignment: Text.AlignHCenter
        }
    }
    FormActions {
        anchors.horizontalCenter: parent.horizontalCenter
        width: Math.min(480, parent.width)
        text: payment.repeatable ? Texts.paymentResult_tryAgain : Texts.paymentResult_viewPlan
        cancellable: payment.repeatable || (result.canReturn && payment.waiting)
        cancelText: payment.repeatable ? Texts.paymentResult_viewPlan : Texts.purchase_back
        onAccepted: payment.repeatable ? repeat() : showPlan()
        onCancelled: payment.repeatable ? showPlan() : repeat()

        function repeat() {
            result.repeated(payment.linkToRepeat());
        }
        function showPlan() {
            Navigator.go("/plan-subscription");
        }
    }
}
