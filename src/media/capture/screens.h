// Screens and windows of an X11 desktop. On Wayland the desktop asks instead: desktop_chooser.h.
#pragma once

#include <vector>

#include <QImage>

#include "media/capture/capture.h"
#include "media/media_types.h"

namespace media {

std::vector<ScreenSource> listScreenSources(ScreenSource::Kind kind);
// Without a compositing desktop a covered window shows what lies over it.
QImage screenThumbnail(const QString& sourceId, QSize bounds);
// Fails with MediaError when the source is gone.
std::unique_ptr<VideoCapture> makeScreenCapture(ScreenOptions options);
// The size that a capture of this source would have now.
QSize screenSourceSize(const QString& sourceId);

}  // namespace media
