import QtQuick

// A page that draws its own frame. Screen readers say its title when one comes to it.
FocusScope {
    required property string title

    focus: true
    Accessible.role: Accessible.Pane
    Accessible.name: title
}
