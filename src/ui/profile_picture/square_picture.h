// Makes a profile picture of any photo.
#pragma once

#include <QByteArray>
#include <QFuture>
#include <QRectF>
#include <QString>

namespace ui {

// A part of the photo, given in fractions of its width and height, as a small square that is
// encoded for the service; empty when the file is no photo. Works away from the window's thread.
QFuture<QByteArray> squarePicture(const QString& path, const QRectF& part);

}  // namespace ui
