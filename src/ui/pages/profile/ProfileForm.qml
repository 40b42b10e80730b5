import QtQuick
import Palvora.Navigation
import Palvora.Pages.Auth
import Palvora.Theme
import Palvora.Widgets

// A form about the own account: a page of its own, or the inside of a dialog.
FocusScope {
    id: frame

    property bool inDialog: false
    property string title
    // Whether one may leave without finishing the form.
    property bool closable: true
    required property Item form

    // The dialog's end.
    signal finished(var answer)

    // As wide as a dialog gets with it.
    readonly property real maximumWidth: 398
    readonly property bool wide: inDialog || Theme.isWide(Window.width, Window.height)

    function leave() {
        if (inDialog)
            finished(undefined);
        else if (Navigator.canGoBack)
            Navigator.back();
        else
            Navigator.go("/home");
    }

    focus: true
    width: parent ? parent.width : 0
    height: inDialog ? surround.height : parent ? parent.height : 0
    implicitHeight: height
    Keys.onEscapePressed: event => {
        event.accepted = closable && !inDialog;
        if (event.accepted)
            leave();
    }

    Loader {
        id: surround
        focus: true
        width: parent.width
        height: frame.inDialog ? implicitHeight : parent.height
        sourceComponent: frame.inDialog ? dialog : page
    }
    Component {
        id: dialog

        AppModal {
            title: frame.title
            closable: frame.closable
            content: [frame.form]
            onFinished: frame.leave()
        }
    }
    Component {
        id: page

        AuthPageShell {
            logo: false
            framed: false
            maximumWidth: 400
            title: frame.title
            content: [frame.form]
        }
    }
}
