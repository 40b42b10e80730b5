import QtQuick
import Palvora.Widgets

AppButton {
    // Which colours it takes; a value of AppModalKind.
    property int modalKind: AppModalKind.Info

    horizontalPadding: 18
    verticalPadding: 10
    fill: ["#0464EE", "#CB254A", "#FCB54E", "#0A964E"][modalKind]
    fillInk: modalKind === AppModalKind.Warning ? "#191919" : "#FFFFFF"
}
