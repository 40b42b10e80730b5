import QtQuick
import Palvora.Frames
import Palvora.Navigation
import Palvora.Pages.Plan
import Palvora.Texts

// Where a payment leads back to.
PageFrame {
    id: page

    property string order

    title: Texts.purchase_stepPayment
    home: "/plan-subscription"

    PaymentResult {
        width: parent.width
        order: page.order
        onRepeated: link => Navigator.go(link)
    }
}
