import QtQuick
import Palvora.Theme
import Palvora.Widgets

// Leads to another page.
AppListRow {
    width: parent ? parent.width : 0
    trailing: Icon {
        name: "caret-right"
        size: 16
        color: Theme.textSoft
    }
}
