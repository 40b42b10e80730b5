import QtQuick
import Palvora.Forms
import Palvora.Pages.Plan
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// Who pays.
Column {
    id: step

    required property CompanyInfoModel company

    signal submitted()

    spacing: Theme.spaceL

    Column {
        width: parent.width
        spacing: Theme.spaceXs

        AppText {
            width: parent.width
            text: Texts.purchase_stepCompany
            font.pixelSize: Theme.labelSize
            font.weight: Font.DemiBold
            Accessible.role: Accessible.Heading
            Accessible.name: text
        }
        AppText {
            width: parent.width
            text: Texts.purchase_companyInfoBody
            soft: true
            font.pixelSize: Theme.smallSize
        }
    }
    Grid {
        id: form
        width: parent.width
        columns: width > 520 ? 2 : 1
        columnSpacing: Theme.spaceL
        rowSpacing: Theme.spaceL

        Repeater {
            id: fields
            model: step.company.fields

            FormTextField {
                required property var modelData
                required property int index

                width: (form.width - (form.columns - 1) * form.columnSpacing) / form.columns
                first: index === 0
                field: modelData.field
                label: modelData.label
                next: fields.itemAt(index + 1)
                enabled: !step.company.busy
                onSubmitted: step.submitted()
                Component.onCompleted: if (first) forceActiveFocus()
            }
        }
    }
}
