import QtQuick
import Palvora.Forms
import Palvora.Navigation
import Palvora.Pages.Joining
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

FormPage {
    id: page

    property alias token: model.token
    property alias pwd: model.pwd
    property alias rejoin: model.rejoin
    property alias prefillId: model.prefillId
    property alias prefillPassword: model.prefillPassword

    title: Texts.meeting_joinHeading
    maximumWidth: wide ? 462 : 420
    onSubmitted: model.submit()
    Keys.onEscapePressed: leave()

    function leave() {
        if (model.busy)
            return;
        if (Navigator.canGoBack)
            Navigator.back();
        else
            Navigator.go("/landing");
    }

    JoinMeetingModel { id: model }

    Column {
        width: parent.width
        spacing: page.low ? 16 : 20

        FormTextField {
            id: meetingId
            width: parent.width
            focus: true
            enabled: !model.busy
            field: model.meetingId
            label: Texts.meeting_meetingIdLabel
            placeholderText: Texts.meeting_meetingIdHint
            inputMethodHints: Qt.ImhNoAutoUppercase | Qt.ImhNoPredictiveText
            onSubmitted: {
                if (recent.hasChoice)
                    recent.take();
                else
                    model.submit();
            }
            onTextEdited: offering.call()
            onActiveFocusChanged: if (!activeFocus) recent.close()
            Keys.onDownPressed: recent.step(1)
            Keys.onUpPressed: recent.step(-1)
            Keys.onEscapePressed: event => {
                event.accepted = recent.visible;
                recent.close();
            }
            trailing: AppIconButton {
                iconName: "qr-code"
                text: Texts.meeting_scanQrTooltip
                // Tab leads from the text to the next one, and Shift+Tab from there to this.
                focusPolicy: meetingId.input.activeFocus ? Qt.ClickFocus : Qt.StrongFocus
                onClicked: model.scan()
            }

            Connections {
                target: meetingId.input
                function onReleased() {
                    recent.offer();
                }
            }
            // The list is told of the text after this.
            Later {
                id: offering
                onDue: if (meetingId.activeFocus) recent.offer()
            }
            RecentMeetingsMenu {
                id: recent
                typed: meetingId.shown
                onTypedChanged: if (meetingId.input.preeditText !== "") offer()
                onChosen: (id, name) => {
                    model.takeRecent(id, name);
                    meetingId.forceActiveFocus();
                }
            }
        }
        FormTextField {
            width: parent.width
            visible: model.asksName
            enabled: !model.busy
            field: model.name
            label: Texts.meeting_yourNameLabel
            placeholderText: Texts.meeting_yourNameHint
            next: passcode.visible ? passcode : null
            onSubmitted: model.submit()
        }
        FormTextField {
            id: passcode
            width: parent.width
            visible: model.asksPasscode
            enabled: !model.busy
            field: model.passcode
            password: true
            label: Texts.meeting_passwordFieldLabel
            placeholderText: Texts.meeting_passwordFieldHint
            onSubmitted: model.submit()
        }
        ErrorBanner {
            width: parent.width
            text: model.error
        }
        Column {
            width: parent.width
            visible: model.offersHostSignIn
            spacing: Theme.spaceXs

            AppText {
                width: parent.width
                text: Texts.meeting_hostSignInToStart
                soft: true
            }
            AppLink {
                anchors.left: parent.left
                text: Texts.authSignIn
                font.weight: Font.DemiBold
                onClicked: model.signIn()
            }
        }
        TermsLine {
            width: parent.width
            onTermsChosen: model.openTerms()
            onPrivacyChosen: model.openPrivacyPolicy()
        }
        FormActions {
            width: parent.width
            flat: true
            text: model.starts ? Texts.meeting_startMeeting : Texts.commonJoin
            busy: model.busy
            onAccepted: model.submit()
            onCancelled: page.leave()
        }
    }

    footer: [
        Row {
            anchors.horizontalCenter: parent.horizontalCenter
            visible: model.asksName
            spacing: Theme.spaceSign

            AppText {
                text: Texts.meeting_haveAccount.trim()
                soft: true
                wrapMode: Text.NoWrap
            }
            AppLink {
                text: Texts.authSignIn
                font.weight: Font.DemiBold
                enabled: !model.busy
                onClicked: model.signIn()
            }
        },
        AppLink {
            anchors.horizontalCenter: parent.horizontalCenter
            visible: recent.hasMeetings
            text: Texts.recent_title
            enabled: !model.busy
            onClicked: Navigator.push("/recent-meetings")
        }
    ]
}
