import QtQuick

// A drawing of the application ("assets/brand/logomark.svg"), sharp at any size. Give it a width
// or a height; the other follows.
Image {
    required property string asset

    source: "qrc:/" + asset
    fillMode: Image.PreserveAspectFit
    sourceSize.height: height > 0 ? Math.ceil(height) : undefined
    Accessible.ignored: true
}
