import QtQuick
import Palvora.Theme
import Palvora.Widgets

AppButton {
    // Which colours it takes; a value of AppModalKind.
    property int modalKind: AppModalKind.Info

    grave: modalKind === AppModalKind.Destructive
    lines: 2
    horizontalPadding: 18
    verticalPadding: 10
    fill: [Theme.info, Theme.danger, Theme.caution, Theme.success][modalKind]
    fillInk: [Theme.colorInk, Theme.colorInk, Theme.cautionInk, Theme.primaryInk][modalKind]
}
