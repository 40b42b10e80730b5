import QtQuick
import Palvora.Frames
import Palvora.Navigation
import Palvora.Widgets

// A form about the own account: a page of its own, or the inside of a dialog.
FocusScope {
    id: frame

    property bool inDialog: false
    property string title
    // Whether one may leave without finishing the form.
    property bool closable: true
    property bool unsaved: false
    required property Item form

    // The dialog's end.
    signal finished(var answer)
    // Enter where no control wanted it.
    signal submitted()

    // As wide as a dialog gets with it.
    readonly property real maximumWidth: 398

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
    Keys.onReturnPressed: submitted()
    Keys.onEnterPressed: submitted()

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
            unsaved: frame.unsaved
            content: [frame.form]
            onFinished: frame.leave()
        }
    }
    Component {
        id: page

        PageFrame {
            title: frame.title
            closable: frame.closable
            unsaved: frame.unsaved
            home: "/home"
            maximumWidth: 400
            content: [frame.form]
        }
    }
}
