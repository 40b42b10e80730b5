import QtQuick
import Palvora.Theme
import Palvora.Widgets

StateView {
    id: view
    Spoken.news: title + "\n" + message
    sign: Icon {
        name: "warning-circle"
        size: 48
        color: Theme.error
    }
}
