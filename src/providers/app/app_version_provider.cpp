#include "providers/app/app_version_provider.h"

namespace providers {

const kit::AsyncProvider<QString> appVersionProvider{
    "appVersion", [](kit::Ref) -> kit::Task<QString> {
      co_return QCoreApplication::applicationVersion().section(u'+', 0, 0);
    }};

}  // namespace providers
