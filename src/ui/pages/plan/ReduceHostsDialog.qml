import QtQuick
import Palvora.Forms
import Palvora.Pages.Plan
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

AppModal {
    id: dialog

    required property string planName
    required property int hosts
    required property string periodEnd

    title: Texts.manage_reduceTitle
    body: Texts.manage_reduceBody(periodEnd)

    LessPlanModel {
        id: model
        onFinished: dialog.finished(true)
    }
    Column {
        width: parent.width
        spacing: Theme.spaceL

        NumberStepper {
            id: number
            anchors.horizontalCenter: parent.horizontalCenter
            focus: true
            minimum: 1
            maximum: dialog.hosts - 1
            value: maximum
            lessText: Texts.purchase_fewerHosts
            moreText: Texts.purchase_moreHosts
            Accessible.name: Texts.plan_licensedHosts
            onChangeRequested: asked => value = asked
        }
        ErrorBanner {
            width: parent.width
            text: model.error
        }
        FormActions {
            width: parent.width
            text: Texts.manage_reduceConfirm
            busy: model.busy
            onAccepted: {
                number.commit();
                model.reduceTo(number.value);
            }
            onCancelled: dialog.finished(undefined)
        }
    }
}
