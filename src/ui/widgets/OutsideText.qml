import QtQuick
import Palvora.Widgets

// A line that somebody else wrote: a name, a title, a file. Its marks and line ends are left out, so
// that it neither disguises itself nor disturbs its neighbours, and it is cut where the room ends.
AppText {
    required property string written
    // In letters.
    property int longest: 200

    text: Outside.line(written, longest)
    wrapMode: Text.NoWrap
    elide: Text.ElideRight
}
