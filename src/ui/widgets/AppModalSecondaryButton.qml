import QtQuick
import Palvora.Texts
import Palvora.Widgets

AppButton {
    kind: AppButton.Neutral
    lines: 2
    horizontalPadding: 18
    verticalPadding: 10
    text: Texts.commonCancel
    // Many press Enter for the coloured button beside it. Where Enter means this one, they see that first.
    Unasked.mouse: false
    Component.onCompleted: if (focus) Unasked.begin()
    onActiveFocusChanged: if (activeFocus && focusReason !== Qt.MouseFocusReason) focusReason = Qt.TabFocusReason
}
