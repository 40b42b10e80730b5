#include "media/capture/screens.h"

#include <xcb/composite.h>

#include <chrono>
#include <thread>

#include "media/capture/grabber.h"
#include "media/capture/paced_capture.h"
#include "media/capture/x_display.h"

namespace media {

namespace {

constexpr auto untilDrawn = std::chrono::milliseconds(150);

}  // namespace

std::vector<ScreenSource> listScreenSources(ScreenSource::Kind kind) {
  std::vector<ScreenSource> sources;
  const XDisplay display;
  if (!display) return sources;
  if (kind == ScreenSource::Kind::screen) {
    for (const auto& [name, area] : display.monitors())
      sources.push_back({Grabber::idOfScreen(name), name, kind, area.size(), {}});
    return sources;
  }
  // Each would be shared with whatever covers it.
  if (!display.has(xcb_composite_id)) return sources;
  for (const auto window : display.numbersIn(display.root(), "_NET_CLIENT_LIST")) {
    if (display.isPartOfDesktop(window)) continue;
    QString title = QString::fromUtf8(display.property(window, "_NET_WM_NAME"));
    if (title.isEmpty()) title = QString::fromLocal8Bit(display.property(window, "WM_NAME"));
    const QSize size = display.sizeOf(window);
    if (!title.isEmpty() && !size.isEmpty())
      sources.push_back({Grabber::idOfWindow(window), title, kind, size, {}});
  }
  return sources;
}

void addThumbnails(std::vector<ScreenSource>& sources, QSize bounds) {
  std::vector<std::unique_ptr<Grabber>> grabbers;
  for (const ScreenSource& source : sources) {
    try {
      grabbers.push_back(Grabber::open(source.id));
    } catch (const MediaError&) {
      grabbers.push_back(nullptr);  // closed since it was listed
    }
  }
  // Where nothing composes the windows, a covered one has to draw first what was covered.
  if (!sources.empty() && !XDisplay().isComposited()) std::this_thread::sleep_for(untilDrawn);
  for (size_t i = 0; i < sources.size(); ++i) {
    if (!grabbers[i]) continue;
    const QImage whole = grabbers[i]->grab().toImage();
    if (!whole.isNull() && grabbers[i]->hasPicture())
      sources[i].thumbnail = whole.scaled(bounds, Qt::KeepAspectRatio, Qt::SmoothTransformation);
  }
}

QSize screenSourceSize(const QString& sourceId) { return Grabber::open(sourceId)->size(); }

std::unique_ptr<VideoCapture> makeScreenCapture(ScreenOptions options) {
  return std::make_unique<PacedCapture>(
      options.sourceId, options.frameRate, [id = options.sourceId]() -> PacedCapture::Grab {
        const std::shared_ptr<Grabber> grabber = Grabber::open(id);
        return [grabber] { return grabber->grab(); };
      });
}

}  // namespace media
