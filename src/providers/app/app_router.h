// The program's one router, with the rules that the account and the meetings give it.
#pragma once

#include "kit/state/container.h"
#include "router/router.h"

namespace providers {

// The main window's width, once there is one.
extern const kit::Cell<std::optional<double>> windowWidthProvider;

extern const kit::Provider<std::shared_ptr<router::Router>> appRouterProvider;

// Asks whoever would lose typed text by being led away, and ends with whether he goes.
using LossQuestion = std::shared_ptr<const std::function<kit::Task<bool>()>>;
extern const kit::Cell<LossQuestion> lossQuestionProvider;

// Whichever way somebody signs in: to the meeting that waited for it, else home.
QString placeAfterSignIn(const kit::state::Reader& values);

// Whether somebody may be led away from where he is: asks him when he would lose something by it.
kit::Task<bool> mayLeadAway(const kit::state::Reader& values);
// Leads there from wherever the user is, out of an open meeting once he has left it.
void leadAway(const kit::state::Reader& values, const QString& location);
// The same if he wants to go.
void callAway(const kit::Ref& ref, const QString& location);

}  // namespace providers
