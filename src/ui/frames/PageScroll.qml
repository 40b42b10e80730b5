import QtQuick
import QtQuick.Templates as T
import Palvora.Widgets

// Scrolls what is too high for its place, and follows the keyboard.
Flickable {
    id: view

    contentWidth: width
    boundsBehavior: Flickable.StopAtBounds
    interactive: contentHeight > height
    T.ScrollBar.vertical: AppScrollBar {}

    function reveal() {
        const item = Window.activeFocusItem;
        let owner = item;
        while (owner && owner !== contentItem)
            owner = owner.parent;
        if (!owner || !interactive)
            return;
        const top = item.mapToItem(contentItem, 0, 0).y;
        // The keyboard falls back to a whole part of the page when what had it can take none.
        if (item.height > height && top < contentY + height && top + item.height > contentY)
            return;
        const margin = 32;
        if (top - margin < contentY)
            contentY = Math.max(0, top - margin);
        else if (top + item.height + margin > contentY + height)
            contentY = Math.min(contentHeight - height, top + item.height + margin - height);
    }

    Connections {
        target: view.Window.window
        // Later, when the page has its final size.
        function onActiveFocusItemChanged() {
            revealing.call();
        }
    }
    Later {
        id: revealing
        onDue: view.reveal()
    }
}
