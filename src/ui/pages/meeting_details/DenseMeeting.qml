import QtQuick
import Palvora.Pages.MeetingDetails
import Palvora.Pages.MeetingHistory
import Palvora.Texts
import Palvora.Theme
import Palvora.Widgets

// Everything about a meeting in little room.
Column {
    id: view

    required property MeetingDetailsModel details

    spacing: Theme.spaceL

    DenseHeader {
        width: parent.width
        details: view.details
    }
    AppText {
        width: parent.width
        visible: text !== ""
        text: view.details.description
        soft: true
    }
    Grid {
        id: cards

        readonly property bool stacked: width < 720
        readonly property real side: 233

        width: parent.width
        columns: stacked ? 1 : 2
        spacing: Theme.spaceL

        FactCard {
            width: cards.stacked ? cards.width : cards.width - cards.side - cards.spacing
            heading: Texts.meeting_detailsTitle
            details: view.details
            lines: {
                const {first, second, last} = view.details.denseFacts;
                if (cards.stacked)
                    return [].concat(first, second, last).map(fact => [fact]);
                const pairs = (first.length > second.length ? first : second)
                    .map((fact, index) => [first[index], second[index]]);
                return pairs.concat(last.map(fact => [fact]));
            }
        }
        FactCard {
            width: cards.stacked ? cards.width : cards.side
            heading: Texts.meeting_settings
            details: view.details
            lines: view.details.denseFacts.settings.map(fact => [fact])
        }
    }
    PastSessions {
        width: parent.width
        meetingId: view.details.meetingId
        isHost: view.details.isHost
    }
    InvitedPeople {
        width: parent.width
        details: view.details
    }
}
