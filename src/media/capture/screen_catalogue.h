// Follows what can be shared: looks on a thread of its own and tells what has changed since.
#pragma once

#include <map>

#include "media/capture/worker.h"
#include "media/feed.h"
#include "media/media_types.h"

namespace media {

// The last look at each kind of source.
struct ScreenMemory {
  using Sources = std::vector<ScreenSource>;

  Feed<ScreenChange> changes;
  // Tells the differences, except for the first look.
  void replace(ScreenSource::Kind kind, const Sources& sources);

 private:
  std::map<ScreenSource::Kind, Sources> last_;
};

class ScreenCatalogue : public std::enable_shared_from_this<ScreenCatalogue> {
 public:
  kit::Task<ScreenMemory::Sources> look(ScreenSource::Kind kind, QSize thumbnails);
  Feed<ScreenChange>& changes() { return memory_.changes; }

 private:
  ScreenMemory memory_;
  std::unique_ptr<WorkerThread> thread_;
};

}  // namespace media
