// The program's one router, with the rules that the account and the meetings give it.
#pragma once

#include "kit/state/container.h"
#include "router/router.h"

namespace providers {

// The main window's width, once there is one.
extern const kit::Cell<std::optional<double>> windowWidthProvider;

extern const kit::Provider<std::shared_ptr<router::Router>> appRouterProvider;

// Leads there from wherever the user is: out of an open meeting once he has left it.
void callAway(const kit::Ref& ref, const QString& location);

}  // namespace providers
