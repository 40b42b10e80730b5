import QtQuick

// A list row whose whole width turns its switch.
AppListRow {
    id: tile

    property bool value: false

    signal toggleRequested(bool value)

    interactive: enabled
    subtitleLines: 12
    Accessible.role: Accessible.CheckBox
    Accessible.checkable: true
    Accessible.checked: value
    onClicked: toggleRequested(!value)

    trailing: AppSwitch {
        horizontalPadding: 0
        value: tile.value
        enabled: tile.enabled
        focusPolicy: Qt.NoFocus
        Accessible.ignored: true
        onToggleRequested: value => tile.toggleRequested(value)
    }
}
