// Makes a profile picture of any photo.
#pragma once

#include <memory>

#include <QByteArray>
#include <QFuture>
#include <QIODevice>
#include <QRectF>

namespace ui {

// A part of the photo, given in fractions of its width and height, as a small square that is
// encoded for the service; empty when it is no photo. Works away from the window's thread.
QFuture<QByteArray> squarePicture(std::shared_ptr<QIODevice> photo, const QRectF& part);

}  // namespace ui
