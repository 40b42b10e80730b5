import QtQuick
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

        contentItem: FocusScope {
            implicitWidth: 280
            // The same for months of four, five and six weeks.
            implicitHeight: 280
            focus: true

            CalendarView {
                id: calendar
                width: parent.width
                days: choice
            }
        }
    }
}
