#include "services/media/media_client_provider.h"

namespace services {

const kit::Provider<std::shared_ptr<media::MediaClient>> mediaClientProvider{
    "mediaClient", [](kit::Ref) { return media::createMediaClient(); }};

}  // namespace services
