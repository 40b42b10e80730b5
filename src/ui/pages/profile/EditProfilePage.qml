import QtQuick
import Palvora.Forms
import Palvora.Pages.Profile
import Palvora.ProfilePicture
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

ProfileForm {
    id: page

    title: Texts.profileEditProfile
    unsaved: model.unsaved

    EditProfileModel {
        id: model
        onFinished: page.leave()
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
            }
            AppButton {
                anchors.horizontalCenter: parent.horizontalCenter
                kind: AppButton.Text
                iconName: "camera"
                text: Texts.room_tileEditProfilePicture
                onClicked: ProfilePicture.change(page)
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
