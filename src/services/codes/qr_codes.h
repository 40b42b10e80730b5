// Reads QR codes in pictures, and draws them.
#pragma once

#include <QImage>
#include <QStringList>

#include "media/frames.h"

namespace services {

// The texts of all codes in the picture, whichever way it is turned. May run on any thread.
QStringList readQrCodes(const media::VideoFrame& picture);

// One pixel a dot, black on white, with the quiet border that scanners need; null for a text that
// is too long.
QImage drawQrCode(const QString& text);

}  // namespace services
