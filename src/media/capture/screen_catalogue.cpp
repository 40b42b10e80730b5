#include "media/capture/screen_catalogue.h"

#include <algorithm>

#include "media/capture/screens.h"

namespace media {

void ScreenMemory::replace(ScreenSource::Kind kind, const Sources& sources) {
  const bool isFirst = !last_.contains(kind);
  const Sources before = std::exchange(last_[kind], sources);
  if (isFirst) return;
  using What = ScreenChange::What;
  for (const ScreenSource& source : before)
    if (std::ranges::find(sources, source.id, &ScreenSource::id) == sources.end())
      changes.send({What::removed, source});
  for (const ScreenSource& source : sources) {
    const auto known = std::ranges::find(before, source.id, &ScreenSource::id);
    if (known == before.end())
      changes.send({What::added, source});
    else if (*known != source)
      changes.send({What::changed, source});
  }
}

kit::Task<ScreenMemory::Sources> ScreenCatalogue::look(ScreenSource::Kind kind, QSize thumbnails) {
  const auto self = shared_from_this();
  if (!thread_) thread_ = std::make_unique<WorkerThread>(QStringLiteral("screens"));
  const auto found = std::make_shared<ScreenMemory::Sources>();
  co_await thread_->run([=] {
    *found = listScreenSources(kind);
    if (!thumbnails.isEmpty()) addThumbnails(*found, thumbnails);
  });
  memory_.replace(kind, *found);
  co_return *found;
}

}  // namespace media
