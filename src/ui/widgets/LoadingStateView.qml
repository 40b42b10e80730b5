import QtQuick

StateView {
    id: view
    sign: Spinner {
        size: 36
        color: view.colors.primary
    }
}
