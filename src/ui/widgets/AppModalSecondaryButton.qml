import QtQuick
import Palvora.Texts

AppButton {
    kind: AppButton.Neutral
    horizontalPadding: 18
    verticalPadding: 10
    text: Texts.commonCancel
}
