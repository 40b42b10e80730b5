import QtQuick
import Palvora.Theme

StateView {
    id: view
    Accessible.role: Accessible.AlertMessage
    Accessible.name: title
    sign: Icon {
        name: "warning-circle"
        size: 48
        color: Theme.error
    }
}
