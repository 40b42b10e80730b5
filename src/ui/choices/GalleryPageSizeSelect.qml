import QtQuick
import Palvora.Choices
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// How many people one page of the gallery shows.
AppSelect {
    id: select

    label: Texts.room_maxTilesPerScreen
    model: sizes.options
    currentIndex: sizes.chosen
    onActivated: index => {
        sizes.choose(index);
        currentIndex = Qt.binding(() => sizes.chosen);
    }

    GalleryPageSizeModel {
        id: sizes
        wide: select.Theme.wide
    }
}
