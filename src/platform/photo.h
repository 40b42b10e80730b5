// Pictures that others made. Only photos are decoded, and by their own decoder: a drawing may name
// files of this computer and addresses in the web, whatever its name says that it is.
#pragma once

#include <QImage>

class QIODevice;

namespace platform {

// Upright. A photo that is larger than needed to fill `size` is made smaller while it is read,
// which spares time and memory. Null when it is none.
QImage readPhoto(QIODevice& source, QSize size);

}  // namespace platform
