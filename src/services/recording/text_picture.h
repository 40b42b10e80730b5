// Names and the clock as small pictures: white letters on a dark, rounded plate.
#pragma once

#include <QImage>

namespace services {

// One line of at most 400 pixels, or fewer; what does not fit on it is left out. The bytes are red,
// green, blue and alpha without gaps between the rows, the colours multiplied by alpha.
QImage textPicture(const QString& text, int maxWidth = 400);

}  // namespace services
