// Where the public video site is that people share videos from.
#pragma once

#include <QString>

#include "kit/state/provider.h"

namespace config {

struct VideoSite {
  QString shortHost = QStringLiteral("youtu.be");
  QString mainHost = QStringLiteral("youtube.com");
  QString privateHost = QStringLiteral("youtube-nocookie.com");
  QString watchUrl = QStringLiteral("https://www.youtube.com/watch");
  QString embedInfoUrl = QStringLiteral("https://www.youtube.com/oembed");
  QString pictureUrl = QStringLiteral("https://i.ytimg.com");
};

extern const kit::Provider<VideoSite> videoSiteProvider;

}  // namespace config
