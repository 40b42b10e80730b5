import QtQuick
import Palvora.Forms
import Palvora.Pages.Profile
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

ProfileForm {
    id: page

    title: Texts.profileEditProfile

    EditProfileModel {
        id: model
        onFinished: page.leave()
    }
    Loader {
        id: chooser
        active: false
        source: "PictureDialog.qml"
        onLoaded: {
            item.currentFolder = model.picturesFolder;
            item.open();
        }
    }
    Connections {
        target: chooser.item
        function onAccepted() {
            model.changePicture(chooser.item.selectedFile);
        }
    }

    onSubmitted: model.save()

    form: Column {
        width: parent ? parent.width : 0
        spacing: Theme.spaceL

        Column {
            anchors.horizontalCenter: parent.horizontalCenter
            bottomPadding: Theme.spaceXs
            spacing: Theme.spaceS

            UserAvatar {
                anchors.horizontalCenter: parent.horizontalCenter
                radius: 44
                initials: model.initials
                pictureUrl: model.pictureUrl
                borderColor: Theme.border

                Rectangle {
                    anchors.fill: parent
                    radius: width / 2
                    color: Theme.pictureDim
                    visible: model.uploading
                    Spinner {
                        anchors.centerIn: parent
                        color: Theme.colorInk
                    }
                }
            }
            AppButton {
                anchors.horizontalCenter: parent.horizontalCenter
                kind: AppButton.Text
                iconName: "camera"
                text: Texts.profileChooseFile
                enabled: !model.uploading
                onClicked: {
                    if (chooser.item)
                        chooser.item.open();
                    else
                        chooser.active = true;
                }
            }
        }
        FormTextField {
            width: parent.width
            focus: true
            enabled: !model.busy
            field: model.firstName
            label: Texts.authFirstName
            next: lastName
        }
        FormTextField {
            id: lastName
            width: parent.width
            enabled: !model.busy
            field: model.lastName
            label: Texts.authLastName
            onSubmitted: model.save()
        }
        ErrorBanner {
            width: parent.width
            text: model.error
        }
        Item { width: 1; height: 1 }
        FormActions {
            width: parent.width
            busy: model.busy
            text: Texts.profileSaveChanges
            onAccepted: model.save()
            onCancelled: page.leave()
        }
    }
}
