import QtQuick
import Palvora.Frames
import Palvora.Pages.Settings
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

PageFrame {
    id: page

    title: Texts.settingsAppearance
    home: "/profile"

    readonly property var order: ["", "en", "ar", "bn", "fr", "es", "hi", "ru"]

    SettingsChoices { id: choices }

    SectionCard {
        title: Texts.settingsLanguage

        Repeater {
            model: page.order.map(code => choices.languages.find(one => one.value === code))

            AppListRow {
                required property var modelData

                width: parent ? parent.width : 0
                text: modelData.value === "" ? Texts.settingsLanguageSystem : modelData.text
                chosen: choices.language === modelData.value
                Accessible.role: Accessible.RadioButton
                Accessible.checkable: true
                Accessible.checked: chosen
                onClicked: choices.language = modelData.value
                trailing: Icon {
                    visible: choices.language === modelData.value
                    name: "check"
                    color: Theme.primary
                }
            }
        }
    }
}
