import QtQuick

// The colours of one theme by what they are for. Components take one as `colors`.
QtObject {
    required property bool isDark

    required property color primary
    required property color primaryInk
    required property color primaryHover
    required property color primarySoft      // behind a chosen row
    required property color secondary
    required property color error
    required property color errorSoft
    required property color success
    required property color successSoft
    required property color warning
    required property color warningSoft

    required property color page             // behind everything
    required property color surface          // cards, dialogs, menus
    required property color field            // inputs, chips, quiet buttons
    required property color hover            // laid over what the pointer is on
    required property color border
    required property color borderStrong     // outlined buttons, checkboxes

    required property color text
    required property color textSoft         // second lines, captions
    required property color textHint         // placeholders, disabled
    required property color shadow
    required property color snack            // toasts and tooltips
}
