import QtQuick
import QtQuick.Templates as T
import Palvora.Pickers
import Palvora.Theme
import Palvora.Widgets

// A day in a box, changed on a calendar. Whoever uses it takes over what was picked.
PickerBox {
    id: control

    property date day
    property date firstDate
    property date lastDate

    signal picked(date day)

    text: choice.text
    iconName: "calendar-blank"
    opened: popup.visible
    onClicked: {
        choice.begin(firstDate, lastDate);
        const reason = box.visualFocus ? Qt.TabFocusReason : Qt.PopupFocusReason;
        popup.openAt(box);
        calendar.grid.forceActiveFocus(reason);
    }

    DayChoice {
        id: choice
        day: control.day
        onPicked: day => {
            popup.close();
            control.picked(day);
        }
    }
    AnchoredPopup {
        id: popup
        padding: Theme.spaceM

        contentItem: Flickable {
            id: view

            // Where the keyboard's day stands in a window that is too low for all of them.
            readonly property real row: calendar.grid.y + Math.floor(calendar.grid.cursor / 7) * 36
            onRowChanged: contentY = Math.max(Math.min(contentY, row), row + 36 - height)

            implicitWidth: 280
            implicitHeight: calendar.implicitHeight
            contentHeight: calendar.implicitHeight
            boundsBehavior: Flickable.StopAtBounds
            interactive: contentHeight > height
            clip: interactive
            T.ScrollBar.vertical: AppScrollBar {}

            CalendarView {
                id: calendar
                width: view.width
                days: choice
            }
        }
    }
}
