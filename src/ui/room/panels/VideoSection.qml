import QtQuick
import Palvora.Choices
import Palvora.Devices
import Palvora.Pages.RoomPanels
import Palvora.Texts
import Palvora.Theme

// The camera, its background, and how many others are seen.
PanelScroll {
    CameraView {
        width: parent.width
        height: width / 1.6
    }
    DeviceSelect {
        width: parent.width
        kind: DeviceMenu.Camera
    }
    GalleryPageSizeSelect {
        width: parent.width
    }
    RoomPanelSectionLabel {
        text: Texts.room_background
        visible: backgrounds.offered
    }
    BackgroundGrid {
        id: backgrounds
        width: parent.width
        ground: Theme.page
        visible: offered
    }
}
