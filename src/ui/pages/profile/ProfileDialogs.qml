pragma Singleton
import QtQuick
import Palvora.Navigation
import Palvora.Theme
import Palvora.Widgets

// Opens the forms about the own account: over the present page of a wide window, as pages of their
// own in a narrow one. `view` is any item in the window.
QtObject {
    function openEditProfile(view: Item) {
        open(view, "EditProfilePage.qml", "/profile/edit");
    }
    // Also sets the first password.
    function openChangePassword(view: Item) {
        open(view, "ChangePasswordPage.qml", "/profile/change-password");
    }

    function open(view: Item, file: string, location: string) {
        if (view.Theme.wide)
            Modals.show(Qt.resolvedUrl(file), { inDialog: true }, undefined);
        else
            Navigator.push(location);
    }
}
