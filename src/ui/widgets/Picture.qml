import QtQuick
import Palvora.Widgets

// A drawing of the application ("assets/brand/logomark.svg"), sharp at any size. Give it a width
// or a height; the other follows.
Image {
    required property string asset

    source: Drawings.source(asset)
    fillMode: Image.PreserveAspectFit
    sourceSize.height: height > 0 ? Math.ceil(height) : undefined
    Accessible.ignored: true
}
