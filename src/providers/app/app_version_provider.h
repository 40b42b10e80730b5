// The running program's version, without its build number; empty when it has none.
#pragma once

#include <QCoreApplication>

#include "kit/state/async_provider.h"

namespace providers {

inline const kit::AsyncProvider<QString> appVersionProvider{
    "appVersion", [](kit::Ref) -> kit::Task<QString> {
      co_return QCoreApplication::applicationVersion().section(u'+', 0, 0);
    }};

}  // namespace providers
