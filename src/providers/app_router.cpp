#include "providers/app_router.h"

namespace providers {

const kit::Provider<std::shared_ptr<router::Router>> appRouterProvider{
    "appRouter", [](kit::Ref) { return std::make_shared<router::Router>(); }};

}  // namespace providers
