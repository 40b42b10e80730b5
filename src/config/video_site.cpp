#include "config/video_site.h"

#include "kit/state/container.h"

namespace config {

const kit::Provider<VideoSite> videoSiteProvider{"videoSite", [](kit::Ref) { return VideoSite(); }};

}  // namespace config
