import QtQuick
import Palvora.Theme

StateView {
    id: view
    sign: Spinner {
        size: 36
        color: Theme.primary
    }
}
