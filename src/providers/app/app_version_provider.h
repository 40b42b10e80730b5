// The running program's version, without its build number; empty when it has none.
#pragma once

#include <QCoreApplication>

#include "kit/state/async_provider.h"

namespace providers {

extern const kit::AsyncProvider<QString> appVersionProvider;

}  // namespace providers
