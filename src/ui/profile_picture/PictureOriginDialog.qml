import QtQuick
import Palvora.Texts
import Palvora.Widgets

// Where the new picture comes from; answers "file" or "selfie".
AppModal {
    id: dialog

    title: Texts.room_tileEditProfilePicture

    AppListRow {
        width: parent.width
        focus: true
        iconName: "image"
        text: Texts.profileChooseFile
        onClicked: dialog.finished("file")
    }
    AppListRow {
        width: parent.width
        iconName: "camera"
        text: Texts.profileTakeSelfie
        onClicked: dialog.finished("selfie")
    }
}
