import QtQuick
import Palvora.Forms
import Palvora.Theme
import Palvora.Widgets

// The head of a form that a link has opened: a sign, what it is for, a word more.
Column {
    id: intro

    required property string iconName
    required property string title
    required property string text

    width: parent.width
    spacing: Theme.spaceS
    bottomPadding: Theme.spaceM

    StatusSign {
        anchors.horizontalCenter: parent.horizontalCenter
        name: intro.iconName
    }
    AppText {
        width: parent.width
        topPadding: Theme.spaceL
        text: intro.title
        font.pixelSize: Theme.headingSize
        font.weight: Font.Bold
        horizontalAlignment: Text.AlignHCenter
        Accessible.role: Accessible.Heading
        Accessible.name: text
    }
    AppText {
        width: parent.width
        text: intro.text
        soft: true
        lineHeight: Theme.lineHeight
        horizontalAlignment: Text.AlignHCenter
    }
}
