// Whether a video fills its tile or is shown whole.
#pragma once

#include <optional>

#include <QtGlobal>

namespace room_layout {

enum class VideoFit { fill, whole };

// The share of a video that is lost when it fills a tile. Aspects are width by height.
double tileCropFraction(double videoAspect, double tileAspect);

// Fills, unless too much would be lost. The video's aspect is none before its first picture.
VideoFit videoFitFor(std::optional<double> videoAspect, double tileAspect);

}  // namespace room_layout
