import QtQuick
import QtQuick.Templates as T
import Palvora.Theme
import Palvora.Widgets

// A sentence with two links in it. The keyboard reaches each of them.
Item {
    id: line

    required property string leading
    required property string firstLink
    required property string middle
    required property string secondLink

    signal firstClicked()
    signal secondClicked()

    implicitHeight: paragraph.implicitHeight

    function plain(text: string): string {
        return text.replace(/&/g, "&amp;").replace(/</g, "&lt;").replace(/^ | $/g, "&nbsp;");
    }
    function link(address: string, text: string, button: Item): string {
        const label = button.visualFocus ? "<u>" + plain(text) + "</u>" : plain(text);
        return `<a href="${address}">${label}</a>`;
    }

    Text {
        id: paragraph
        width: parent.width
        text: line.plain(line.leading) + line.link("first", line.firstLink, first)
              + line.plain(line.middle) + line.link("second", line.secondLink, second)
        textFormat: Text.StyledText
        wrapMode: Text.Wrap
        horizontalAlignment: Text.AlignLeft
        color: Theme.text
        linkColor: Theme.primary
        font.pixelSize: Theme.smallSize
        lineHeight: Theme.lineHeight
        onLinkActivated: address => address === "first" ? line.firstClicked() : line.secondClicked()

        HoverHandler {
            cursorShape: paragraph.hoveredLink !== "" ? Qt.PointingHandCursor : Qt.ArrowCursor
        }
    }
    T.AbstractButton {
        id: first
        text: line.firstLink
        Accessible.role: Accessible.Link
        onClicked: line.firstClicked()
    }
    T.AbstractButton {
        id: second
        text: line.secondLink
        Accessible.role: Accessible.Link
        onClicked: line.secondClicked()
    }
}
