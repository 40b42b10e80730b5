import QtQuick
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

Column {
    id: page

    required property ThemeColors colors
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
        case "dates": dates.openAt(datesButton, undefined); dates.model.applyPreset(AppDatePreset.Last7); return;
        case "menu": return menuButton.clicked();
        case "select": select.box.popup.open(); return;
        case "toast": Toasts.show(Texts.room_deviceDisconnectedUsing("USB", "Studio 2"), 60000); return;
        }
    }

    Flow {
        width: parent.width
        spacing: 24
        Picture { asset: "assets/brand/login_logo.svg"; height: 44 }
        Picture { asset: "assets/brand/logomark.svg"; height: 44 }
        Picture { asset: "assets/brand/home_hero.svg"; height: 44 }
    }
    Shelf {
        name: "AppButton"
        colors: page.colors
        Repeater {
            model: [AppButton.Primary, AppButton.Secondary, AppButton.Neutral, AppButton.Text, AppButton.Danger]
            AppButton {
                required property int modelData
                kind: modelData
                text: Texts.home_join
                colors: page.colors
            }
        }
        AppButton { text: Texts.home_join; busy: true; colors: page.colors }
        AppButton { text: Texts.home_join; enabled: false; colors: page.colors }
        AppButton { text: Texts.meetings_search; iconName: "magnifying-glass"; compact: true; colors: page.colors }
        AppButton { text: Texts.commonCancel; kind: AppButton.Neutral; compact: true; colors: page.colors }
        AppLink { text: Texts.authForgotPasswordLink; colors: page.colors }
    }
    Shelf {
        name: "AppIconButton, AnchoredMenuButton"
        colors: page.colors
        AppIconButton { iconName: "copy"; text: Texts.chat_copy; colors: page.colors }
        AppIconButton { iconName: "trash"; text: Texts.commonDelete; tint: page.colors.error; colors: page.colors }
        AppIconButton { iconName: "arrow-left"; text: Texts.commonGoBack; colors: page.colors }
        AppIconButton { iconName: "x"; text: Texts.commonClose; enabled: false; colors: page.colors }
        AnchoredMenuButton {
            id: menuButton
            colors: page.colors
            entries: [
                { value: 1, text: Texts.chat_edit, icon: "pencil-simple" },
                { value: 2, text: Texts.chat_copy, icon: "copy", enabled: false },
                { value: 3, text: Texts.settings_showChatPreview, icon: "eye", checked: true },
                { separator: true },
                { value: 4, text: Texts.commonDelete, icon: "trash", danger: true }
            ]
            onSelected: value => page.ask(value)
        }
        AppButton { compact: true; kind: AppButton.Neutral; text: "AppConfirm"; colors: page.colors; onClicked: page.openConfirm() }
        AppButton { compact: true; kind: AppButton.Neutral; text: "AppTextInput"; colors: page.colors; onClicked: page.openInput() }
        AppButton {
            id: datesButton
            compact: true
            kind: AppButton.Neutral
            iconName: "calendar-blank"
            text: Texts.dateRange_title
            colors: page.colors
            onClicked: dates.openAt(datesButton, undefined)
            AppDateRangePicker { id: dates }
        }
        AppButton { compact: true; kind: AppButton.Neutral; text: "Toast"; colors: page.colors; onClicked: page.ask(Texts.room_alreadyJoinedBodyNoTime("iPad")) }
    }
    Shelf {
        name: "AppTextField, AppTextArea, AppSelect"
        colors: page.colors
        AppTextField { label: Texts.authEmail; placeholderText: Texts.authEmailHint; iconName: "auth/mail"; colors: page.colors }
        AppTextField { label: Texts.authPassword; text: "correct horse"; password: true; colors: page.colors }
        AppTextField { label: Texts.authEmail; text: "amina@"; errorText: Texts.contactInvalidEmailAddress; colors: page.colors }
        AppTextField { placeholderText: Texts.contactSearchHint; iconName: "magnifying-glass"; text: "Ami"; clearable: true; colors: page.colors }
        AppTextField { label: Texts.authEmail; text: "amina@example.org"; enabled: false; colors: page.colors }
        AppSelect {
            id: select
            label: Texts.settingsLanguage
            model: ["العربية", "বাংলা", "English", "Español", "Français", "हिन्दी", "Русский"]
            currentIndex: 2
            colors: page.colors
        }
        AppTextArea { label: Texts.meeting_agendaLabel; placeholderText: Texts.meeting_agendaHint; colors: page.colors }
    }
    Shelf {
        name: "AppCheckBox, AppRadioButton, AppSwitch, AppSlider, AppProgressBar, AudioLevelMeter"
        colors: page.colors
        AppCheckBox { text: Texts.authRememberMe; checked: true; colors: page.colors }
        AppCheckBox { text: Texts.authRememberMe; colors: page.colors }
        AppCheckBox { text: Texts.authRememberMe; checked: true; enabled: false; colors: page.colors }
        AppRadioButton { text: Texts.chat_today; checked: true; colors: page.colors }
        AppRadioButton { text: Texts.chat_yesterday; colors: page.colors }
        AppSwitch { value: true; colors: page.colors; onToggleRequested: on => value = on }
        AppSwitch { colors: page.colors; onToggleRequested: on => value = on }
        AppSwitch { value: true; enabled: false; colors: page.colors }
        AppSlider { value: 0.6; colors: page.colors }
        AppProgressBar { value: 0.4; colors: page.colors }
        AudioLevelMeter { width: 90; levels: [0.2, 0.5, 1, 0.7, 0.3] }
        Spinner { color: page.colors.primary }
    }
    Shelf {
        name: "AppTabs, AppChip, AppBadge, UserAvatar"
        colors: page.colors
        AppTabs { labels: [Texts.chat_today, Texts.dateRange_thisMonth, Texts.dateRange_allTime]; colors: page.colors }
        AppChip { text: Texts.chat_today; chosen: true; colors: page.colors }
        AppChip { text: Texts.chat_yesterday; iconName: "clock"; colors: page.colors }
        Repeater {
            model: 5
            AppBadge { required property int index; text: Texts.chat_today; tone: index; colors: page.colors }
        }
        AppBadge { text: "7"; tone: AppBadge.Count; colors: page.colors }
        AppBadge { text: "128"; tone: AppBadge.Count; colors: page.colors }
        UserAvatar { radius: 16; initials: "AR" }
        UserAvatar { radius: 24; initials: "مح"; backgroundColor: AppColors.cameraOffColor("abc") }
        UserAvatar { radius: 24; initials: " "; borderColor: page.colors.primary }
    }
    Shelf {
        name: "AppCard, AppListRow, AppSwitchListTile, state views"
        colors: page.colors
        AppCard {
            width: 340
            padding: 8
            colors: page.colors
            Column {
                width: parent.width
                AppListRow {
                    width: parent.width
                    text: "Amina Rahman"
                    subtitle: "amina@example.org"
                    colors: page.colors
                    leading: UserAvatar { radius: 18; initials: "AR" }
                    trailing: AppBadge { text: Texts.chat_today; tone: AppBadge.Info; colors: page.colors }
                }
                AppListRow { width: parent.width; text: Texts.settingsTitle; iconName: "nav/settings"; chosen: true; colors: page.colors }
                AppSwitchListTile {
                    width: parent.width
                    text: Texts.settings_showChatPreview
                    subtitle: Texts.settings_showChatPreviewDesc
                    value: true
                    colors: page.colors
                    onToggleRequested: on => value = on
                }
            }
        }
        AppCard {
            width: 300; height: 260; padding: 0; colors: page.colors
            ErrorStateView { anchors.fill: parent; title: Texts.dash_errorLoading; message: Texts.download_unavailable; actionLabel: Texts.commonRetry; colors: page.colors }
        }
        AppCard {
            width: 300; height: 260; padding: 0; colors: page.colors
            LoadingStateView { anchors.fill: parent; title: Texts.room_preparingDevices; message: Texts.room_checkingDeviceAccess; colors: page.colors }
        }
        AppCard {
            width: 300; height: 260; padding: 0; colors: page.colors
            EmptyStateView { anchors.fill: parent; iconName: "calendar-blank"; title: Texts.chat_today; message: Texts.download_none; colors: page.colors }
        }
    }
    Shelf {
        name: "Icon"
        colors: page.colors
        Repeater {
            model: ["room/chat", "room/participants", "room/screen_share", "room/more_option", "room/speaker_view",
                "room/grid_view", "room/white_board", "room/record", "room/share_meeting", "room/hand_raise", "chat/send",
                "home/join", "nav/home", "nav/home_selected", "nav/meetings", "nav/reports", "nav/plan"]
            Icon { required property string modelData; name: modelData; size: 24; color: page.colors.text }
        }
        Rectangle {
            width: own.width + 24; height: own.height + 8; radius: 8; color: "#212121"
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
