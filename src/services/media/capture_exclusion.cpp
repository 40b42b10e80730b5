#include "services/media/capture_exclusion.h"

namespace services {

const kit::Provider<std::shared_ptr<CaptureExclusion>> captureExclusionProvider{
    "captureExclusion",
    [](kit::Ref) { return std::make_shared<CaptureExclusion>([](bool) { return false; }); }};

}  // namespace services
