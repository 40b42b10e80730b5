import QtQuick
import Palvora.Texts

AppButton {
    kind: AppButton.Neutral
    lines: 2
    horizontalPadding: 18
    verticalPadding: 10
    text: Texts.commonCancel
}
