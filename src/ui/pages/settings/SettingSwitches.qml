import QtQuick
import Palvora.Forms
import Palvora.Pages.Settings
import Palvora.Theme

// The switches of one group, as rows of a SectionCard.
SwitchRows {
    property alias group: switches.group

    horizontalPadding: Theme.spaceL
    table: AccountSwitches { id: switches }
}
