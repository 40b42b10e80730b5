// Whether a video may be played inside other programs.
#pragma once

#include "config/video_site.h"
#include "kit/task.h"

namespace providers {

enum class YoutubeEmbedStatus { embeddable, blocked, unavailable, unknown };

// Asks the video site. Never throws: what cannot be found out is unknown.
//   checkYoutubeEmbeddable(container().read(config::videoSiteProvider), id)
kit::Task<YoutubeEmbedStatus> checkYoutubeEmbeddable(config::VideoSite site, QString videoId);

}  // namespace providers
