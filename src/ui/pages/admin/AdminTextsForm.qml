import QtQuick
import Palvora.Frames
import Palvora.Pages.Admin
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// Settings that are texts, with the button that saves them.
FocusScope {
    id: form

    required property AdminTextsModel settings
    property string intro
    // Stands below them.
    default property alias more: column.data

    // It scrolls on to the edge of the page.
    readonly property bool scrolls: true
    readonly property bool unsaved: settings.edited

    focus: true

    ListStates {
        anchors.fill: parent
        visible: form.settings.rows.count === 0
        list: form.settings
        emptyTitle: Texts.adminNoData
    }
    PageScroll {
        anchors.fill: parent
        visible: form.settings.rows.count > 0
        contentHeight: column.height + Theme.spaceXl
        clip: true

        Column {
            id: column
            anchors.left: parent.left
            width: Math.min(parent.width, 640)
            spacing: Theme.spaceXl

            AppText {
                width: parent.width
                text: form.intro
                visible: text !== ""
                soft: true
            }
            AppCard {
                width: parent.width
                padding: Theme.spaceL
                raised: false

                Column {
                    width: parent.width
                    spacing: Theme.spaceL

                    Repeater {
                        model: form.settings.rows
                        Column {
                            id: setting
                            required property int index
                            required property var model
                            width: parent.width
                            spacing: Theme.spaceM

                            AppText {
                                width: parent.width
                                topPadding: setting.index > 0 ? Theme.spaceM : 0
                                text: setting.model.heading
                                visible: text !== ""
                                font.pixelSize: Theme.labelSize
                                font.weight: Font.DemiBold
                                Accessible.role: Accessible.Heading
                                Accessible.name: text
                            }
                            AppTextField {
                                width: parent.width
                                label: Outside.line(setting.model.label, 100)
                                helpText: setting.model.note
                                password: setting.model.secret
                                text: setting.model.text
                                onTextChanged: if (text !== setting.model.text) form.settings.edit(setting.index, text)
                                onAccepted: form.settings.save()
                            }
                        }
                    }
                    AppButton {
                        anchors.left: parent.left
                        compact: true
                        text: Texts.hosts_save
                        busy: form.settings.busy
                        enabled: form.settings.edited
                        onClicked: form.settings.save()
                    }
                }
            }
        }
    }
}
