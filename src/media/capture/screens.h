// Screens and windows of an X11 desktop. On Wayland the desktop asks instead: desktop_chooser.h.
#pragma once

#include <vector>

#include <QImage>

#include "media/capture/capture.h"
#include "media/media_types.h"

namespace media {

std::vector<ScreenSource> listScreenSources(ScreenSource::Kind kind);
// A minimised window gets none. Takes a moment where the desktop does not compose the windows, and
// the program's own windows have to be drawn meanwhile: not for the application's thread.
void addThumbnails(std::vector<ScreenSource>& sources, QSize bounds);
// Fails with MediaError when the source is gone.
std::unique_ptr<VideoCapture> makeScreenCapture(ScreenOptions options);
// The size that a capture of this source would have now.
QSize screenSourceSize(const QString& sourceId);

}  // namespace media
