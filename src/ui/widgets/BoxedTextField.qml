import QtQuick
import Palvora.Theme

// The text field of dense forms and bars: a low box that says by its hint what it is for.
AppTextField {
    fieldHeight: 34
    textSize: Theme.smallSize
}
