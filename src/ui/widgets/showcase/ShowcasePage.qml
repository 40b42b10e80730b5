import QtQuick
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

Column {
    id: page

    required property string show

    spacing: 36

    function ask(answer: var) {
        Toasts.show(String(answer));
    }
    function openConfirm() {
        Modals.confirm({ title: Texts.room_whiteboardClearTitle, body: Texts.room_whiteboardClearBody,
                         confirmLabel: Texts.recent_clear, kind: AppModalKind.Destructive }, ask);
    }
    function openInput() {
        Modals.textInput({ title: Texts.room_changeDisplayName, label: Texts.adminInviteName, maximumLength: 100,
                           heroIcon: "assets/icons/modal/warning.svg", initialValue: "Amina Rahman" }, ask);
    }
    // A moment later, when everything has its place.
    Timer {
        interval: 300
        running: true
        onTriggered: page.open(page.show)
    }
    function open(name: string) {
        switch (name) {
        case "confirm": return openConfirm();
        case "input": return openInput();
        case "notice":
            return Modals.show("qrc:/qt-project.org/imports/Palvora/Widgets/AppNotice.qml",
                               { title: Texts.planLimit_title, body: Texts.planLimit_hosts(5) }, ask);
        case "menu": return menuButton.clicked();
        case "select": select.box.popup.open(); return;
        case "toast": Toasts.show(Texts.room_deviceDisconnectedUsing("USB", "Studio 2"), 60000); return;
        }
    }

    Flow {
        width: parent.width
        spacing: Theme.spaceXl
        Picture { asset: "assets/brand/login_logo.svg"; height: 44; visible: !Theme.ofMeeting }
        Picture { asset: "assets/brand/logomark.svg"; height: 44 }
        Picture { asset: "assets/brand/home_hero.svg"; height: 44 }
    }
    Shelf {
        name: "AppButton"
        Repeater {
            model: [AppButton.Primary, AppButton.Secondary, AppButton.Neutral, AppButton.Text, AppButton.Danger]
            AppButton {
                required property int modelData
                kind: modelData
                text: Texts.home_join
            }
        }
        AppButton { text: Texts.home_join; busy: true }
        AppButton { text: Texts.home_join; enabled: false }
        AppButton { text: Texts.meetings_search; iconName: "magnifying-glass"; compact: true }
        AppButton { text: Texts.commonCancel; kind: AppButton.Neutral; compact: true }
        AppLink { text: Texts.authForgotPasswordLink }
    }
    Shelf {
        name: "AppIconButton, AnchoredMenuButton"
        AppIconButton { iconName: "copy"; text: Texts.chat_copy }
        AppIconButton { iconName: "trash"; text: Texts.commonDelete; tint: Theme.error }
        AppIconButton { iconName: "arrow-left"; text: Texts.commonGoBack }
        AppIconButton { iconName: "x"; text: Texts.commonClose; enabled: false }
        AnchoredMenuButton {
            id: menuButton
            entries: [
                { section: Texts.meetings_search },
                { value: 1, text: Texts.chat_edit, icon: "pencil-simple" },
                { value: 2, text: Texts.chat_copy, icon: "copy", enabled: false },
                { value: 3, text: Texts.settings_showChatPreview, icon: "eye", checked: true },
                { separator: true },
                { value: 4, text: Texts.commonDelete, icon: "trash", danger: true }
            ]
            onSelected: value => page.ask(value)
        }
        AppButton { compact: true; kind: AppButton.Neutral; text: "AppConfirm"; onClicked: page.openConfirm() }
        AppButton { compact: true; kind: AppButton.Neutral; text: "AppTextInput"; onClicked: page.openInput() }
        AppButton { compact: true; kind: AppButton.Neutral; text: "Toast"; onClicked: page.ask(Texts.room_alreadyJoinedBodyNoTime("iPad")) }
    }
    Shelf {
        name: "AppTextField, AppTextArea, AppSelect"
        AppTextField { label: Texts.authEmail; placeholderText: Texts.authEmailHint; iconName: "auth/mail" }
        AppTextField { label: Texts.authPassword; text: "correct horse"; password: true }
        AppTextField { label: Texts.authEmail; text: "amina@"; errorText: Texts.contactInvalidEmailAddress }
        AppTextField { placeholderText: Texts.contactSearchHint; iconName: "magnifying-glass"; text: "Ami"; clearable: true }
        AppTextField { label: Texts.authEmail; text: "amina@example.org"; enabled: false }
        AppSelect {
            id: select
            label: Texts.settingsLanguage
            model: ["العربية", "বাংলা", "English", "Español", "Français", "हिन्दी", "Русский"]
            currentIndex: 2
        }
        AppTextArea { label: Texts.meeting_agendaLabel; placeholderText: Texts.meeting_agendaHint }
    }
    Shelf {
        name: "AppCheckBox, AppRadioButton, AppSwitch, AppSlider, AppProgressBar, PlayerBar, AudioLevelMeter"
        AppCheckBox { text: Texts.authRememberMe; checked: true }
        AppCheckBox { text: Texts.authRememberMe }
        AppCheckBox { text: Texts.authRememberMe; checked: true; enabled: false }
        AppRadioButton { text: Texts.chat_today; checked: true }
        AppRadioButton { text: Texts.chat_yesterday }
        AppSwitch { value: true; onToggleRequested: on => value = on }
        AppSwitch { onToggleRequested: on => value = on }
        AppSwitch { value: true; enabled: false }
        AppSlider { value: 0.6 }
        AppProgressBar { value: 0.4 }
        PlayerBar {
            width: 240
            tint: Theme.primary
            sign: Theme.primaryInk
            soft: Theme.textSoft
            position: 65000
            duration: 180000
        }
        AudioLevelMeter { width: 90; levels: [0.2, 0.5, 1, 0.7, 0.3] }
        Spinner { color: Theme.primary }
    }
    Shelf {
        name: "AppTabs, AppChip, AppBadge, UserAvatar"
        AppTabs { labels: [Texts.chat_today, Texts.dateRange_thisMonth, Texts.dateRange_allTime] }
        AppChip { text: Texts.chat_today; chosen: true }
        AppChip { text: Texts.chat_yesterday; iconName: "clock" }
        Repeater {
            model: 5
            AppBadge { required property int index; text: Texts.chat_today; tone: index }
        }
        AppBadge { text: "7"; tone: AppBadge.Count }
        AppBadge { text: "128"; tone: AppBadge.Count }
        UserAvatar { radius: 16; initials: "AR" }
        UserAvatar { radius: 24; initials: "مح"; backgroundColor: AppColors.cameraOffColor("abc") }
        UserAvatar { radius: 24; initials: " "; borderColor: Theme.primary }
    }
    Shelf {
        name: "AppCard, AppListRow, AppSwitchListTile, state views"
        AppCard {
            width: 340
            padding: Theme.spaceS
            Column {
                width: parent.width
                AppListRow {
                    width: parent.width
                    text: "Amina Rahman"
                    subtitle: "amina@example.org"
                    leading: UserAvatar { radius: 18; initials: "AR" }
                    trailing: AppBadge { text: Texts.chat_today; tone: AppBadge.Info }
                }
                AppListRow { width: parent.width; text: Texts.settingsTitle; iconName: "nav/settings"; chosen: true }
                AppSwitchListTile {
                    width: parent.width
                    text: Texts.settings_showChatPreview
                    subtitle: Texts.settings_showChatPreviewDesc
                    value: true
                    onToggleRequested: on => value = on
                }
            }
        }
        AppCard {
            width: 300; height: 260; padding: 0
            ErrorStateView { anchors.fill: parent; title: Texts.dash_errorLoading; message: Texts.download_unavailable; actionLabel: Texts.commonRetry }
        }
        AppCard {
            width: 300; height: 260; padding: 0
            LoadingStateView { anchors.fill: parent; title: Texts.room_preparingDevices; message: Texts.room_checkingDeviceAccess }
        }
        AppCard {
            width: 300; height: 260; padding: 0
            EmptyStateView { anchors.fill: parent; iconName: "calendar-blank"; title: Texts.chat_today; message: Texts.download_none }
        }
    }
    Shelf {
        name: "Icon"
        Repeater {
            model: ["room/chat", "room/participants", "room/screen_share", "room/more_option", "room/speaker_view",
                "room/grid_view", "room/white_board", "room/record", "room/share_meeting", "room/hand_raise", "chat/send",
                "home/join", "nav/home", "nav/home_selected", "nav/meetings", "nav/reports", "nav/plan"]
            Icon { required property string modelData; name: modelData; size: 24; color: Theme.text }
        }
        Rectangle {
            width: own.width + 24; height: own.height + 8; radius: 8; color: Theme.roomTile
            Flow {
                id: own
                width: Math.min(12, Math.floor((page.width - 24) / 40)) * 40
                anchors.centerIn: parent
                Repeater {
                    model: ["room/mic_on", "room/mute", "room/video_on", "room/video_off", "room/network_good", "room/network_moderate",
                        "room/network_bad", "room/speaking_mic/level_1", "room/speaking_mic/level_3", "room/speaking_mic/level_5", "modal/warning", "modal/success"]
                    Icon { required property string modelData; name: modelData; size: 40; color: "transparent" }
                }
            }
        }
    }
}
