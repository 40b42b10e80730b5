// Where a navigation really leads: sign-in comes first, closed areas lead home, and nobody falls
// back into a meeting that he left.
#pragma once

#include <functional>
#include <optional>

#include <QString>

#include "kit/uri.h"

namespace router {

struct SignedInUser {
  bool isAdmin = false;
  std::optional<bool> passwordLoginEnabled;
  std::optional<QString> provisionedVia;
};

struct RedirectInput {
  bool isAuthenticated = false;
  bool isLoading = false;
  std::optional<SignedInUser> user;
  QString afterSignIn = QStringLiteral("/home");
  std::optional<double> windowWidth;
  std::function<bool(const QString& meetingId)> hasLeftMeeting;
  // The page address the program runs from; empty for a desktop program.
  kit::Uri baseAddress;
  bool paymentReturnHandled = false;
};

// The location to go to instead, none to stay. `location` is a path without query.
std::optional<QString> redirect(const QString& location, const RedirectInput& input);

// Joining, previewing, waiting and being in a meeting.
bool isMeetingFlowLocation(const QString& location);

}  // namespace router
