#include "ui/room/layout/video_fit.h"

#include <algorithm>
#include <cmath>

namespace room_layout {

double tileCropFraction(double videoAspect, double tileAspect) {
  const auto usable = [](double aspect) { return std::isfinite(aspect) && aspect > 0; };
  if (!usable(videoAspect) || !usable(tileAspect)) return 0;
  return 1 - std::min(videoAspect, tileAspect) / std::max(videoAspect, tileAspect);
}

VideoFit videoFitFor(std::optional<double> videoAspect, double tileAspect) {
  const bool losesTooMuch = videoAspect && tileCropFraction(*videoAspect, tileAspect) > 0.35;
  return losesTooMuch ? VideoFit::whole : VideoFit::fill;
}

}  // namespace room_layout
