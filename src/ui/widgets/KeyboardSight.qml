import QtQuick
import Palvora.Widgets

// Stands in a view that scrolls: whatever in it has the keyboard is in sight.
Item {
    id: sight

    required property Flickable view

    function reveal() {
        const item = Window.activeFocusItem;
        let owner = item;
        while (owner && owner !== view.contentItem)
            owner = owner.parent;
        if (!owner || !view.interactive)
            return;
        // What the mouse holds down stays below it.
        if (item.pressed === true)
            return;
        const top = item.mapToItem(view.contentItem, 0, 0).y;
        // The keyboard falls back to a whole part of the page when what had it can take none.
        if (item.height > view.height && top < view.contentY + view.height && top + item.height > view.contentY)
            return;
        const margin = 32;
        if (top - margin < view.contentY)
            view.contentY = Math.max(0, top - margin);
        else if (top + item.height + margin > view.contentY + view.height)
            view.contentY = Math.min(view.contentHeight - view.height, top + item.height + margin - view.height);
    }

    Connections {
        target: sight.Window.window
        // Later, when the page has its final size.
        function onActiveFocusItemChanged() {
            revealing.call();
        }
    }
    // A select that was scrolled away and still has the keyboard takes the arrows for the page: what
    // they have chosen there is seen.
    Connections {
        target: sight.Window.activeFocusItem
        ignoreUnknownSignals: true
        function onActivated() {
            revealing.call();
        }
    }
    Later {
        id: revealing
        onDue: sight.reveal()
    }
}
