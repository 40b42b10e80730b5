import QtQuick

StateView {
    id: view
    Accessible.role: Accessible.AlertMessage
    Accessible.name: title
    sign: Icon {
        name: "warning-circle"
        size: 48
        color: view.colors.error
    }
}
