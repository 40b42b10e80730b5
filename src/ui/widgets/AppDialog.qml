import QtQuick
import QtQuick.Templates as T
import Palvora.Theme
import Palvora.Widgets

// A dialog in the middle of a wide window, a sheet at the bottom of a narrow one. It ends once, with
// finish(answer) or, dismissed, without an answer.
AppPopup {
    id: control

    default property alias content: holder.data
    property real maximumWidth: 465

    signal finished(var answer)

    readonly property bool wide: Theme.wide
    readonly property Unsaved typed: Unsaved {
        when: control.unsaved && control.visible
    }
    property bool answered: true

    function finish(answer: var) {
        if (answered)
            return;
        answered = true;
        close();
        finished(answer);
    }

    function dismiss() {
        if (dismissible)
            Modals.leave(unsaved, () => close());
    }
    T.Overlay.onPressed: {
        // Only while nothing lies above.
        const beside = !background.contains(background.mapFromItem(null, LastInput.place()));
        if (unsaved && settled && activeFocus && beside && !Layers.isCovered(background, LastInput.place()))
            dismiss();
    }

    asks: true
    padding: Theme.spaceXl
    // What scrolls is as wide as the dialog: in its margin the scroll bar takes no press that is meant for a
    // switch.
    horizontalPadding: 0
    width: parent ? (wide ? Math.min(maximumWidth, parent.width - 48) : parent.width) : 0
    height: Math.min(holder.implicitHeight + topPadding + bottomPadding, parent ? parent.height - (wide ? 48 : 0) : 0)
    x: parent ? Math.round((parent.width - width) / 2) : 0
    y: (parent ? (wide ? Math.round((parent.height - height) / 2) : parent.height - height) : 0) + slide
    property real slide: 0

    onAboutToShow: answered = false
    // What had the keyboard from the start had no place yet.
    onOpened: sight.reveal()
    onAboutToHide: {
        if (answered)
            return;
        answered = true;
        finished(undefined);
    }

    T.Overlay.modal: Rectangle {
        color: Theme.scrim
        Behavior on opacity { NumberAnimation { duration: Theme.normal } }
    }
    // What is left of it while the dialog fades.
    T.Overlay.modeless: Rectangle {
        color: Theme.scrim
        NumberAnimation on opacity { from: 1; to: 0; duration: Theme.normal }
    }

    contentItem: Flickable {
        id: view

        contentHeight: holder.implicitHeight
        boundsBehavior: Flickable.StopAtBounds
        interactive: contentHeight > height
        clip: interactive
        Keys.onEscapePressed: event => {
            event.accepted = control.unsaved;
            if (event.accepted)
                control.dismiss();
        }
        T.ScrollBar.vertical: AppScrollBar {
        }

        Column {
            id: holder
            x: control.padding
            width: parent.width - 2 * x
        }
        KeyboardSight {
            id: sight
            view: view
        }
    }
    background: Rectangle {
        radius: Theme.radiusCard
        color: Theme.surface

        // The bottom corners of a sheet are square.
        Rectangle {
            anchors.bottom: parent.bottom
            width: parent.width
            height: parent.radius
            color: parent.color
            visible: !control.wide
        }
        // A sheet can be pulled down.
        DragHandler {
            enabled: !control.wide
            target: null
            yAxis.minimum: 0
            onActiveTranslationChanged: if (active) control.slide = Math.max(0, activeTranslation.y)
            onActiveChanged: {
                if (active)
                    return;
                if (control.slide > control.height / 4)
                    control.dismiss();
                if (control.opened)
                    control.slide = 0;
            }
        }
    }

    enter: Transition {
        NumberAnimation { property: "opacity"; from: 0; to: 1; duration: Theme.normal; easing.type: Easing.OutCubic }
        NumberAnimation { property: "slide"; from: control.wide ? 12 : control.height; to: 0; duration: Theme.slow; easing.type: Easing.OutCubic }
    }
    exit: Transition {
        NumberAnimation { property: "opacity"; to: 0; duration: Theme.normal; easing.type: Easing.InCubic }
        NumberAnimation { property: "slide"; to: control.wide ? 8 : control.height; duration: Theme.normal; easing.type: Easing.InCubic }
    }
}
