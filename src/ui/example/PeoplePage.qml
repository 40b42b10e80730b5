import QtQuick
import QtQuick.Templates as T
import Palvora.Example
import Palvora.Frames
import Palvora.Texts
import Palvora.Widgets

PageFrame {
    id: page

    title: Texts.settingsContacts
    home: "/home"
    scrolling: false
    loading: contacts.loading
    failure: contacts.failed ? Texts.home_actionFailed : ""
    empty: contacts.people.count === 0
    emptyIcon: "users"
    emptyTitle: Texts.contactNoContactsYet
    emptyText: Texts.contactNoContactsBlurb
    onRetried: contacts.loadAgain()

    PeopleModel { id: contacts }

    ListView {
        anchors.fill: parent
        model: contacts.people
        boundsBehavior: Flickable.StopAtBounds
        T.ScrollBar.vertical: AppScrollBar {}

        delegate: AppListRow {
            required property string name
            required property string email

            width: ListView.view.width
            text: name
            subtitle: email
            interactive: false
        }
    }
}
