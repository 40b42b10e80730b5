// Makes a profile picture of any picture file.
#pragma once

#include <QByteArray>
#include <QFuture>
#include <QString>

namespace ui {

// The middle of the picture as a small square, encoded for the service; empty when the file is no
// picture. Works away from the window's thread.
QFuture<QByteArray> squarePicture(const QString& path);

}  // namespace ui
