// Every location of the program and the page that shows it.
#pragma once

#include <optional>
#include <span>

#include <QString>
#include <QVariantMap>

#include "kit/uri.h"

namespace router {

struct Route {
  QString pattern;  // "/meetings/:id"
  QString name;
  QString area;  // the page's folder below ui/pages
  QString page;
  // What the page gets from the location and from the value handed along with the navigation.
  QVariantMap (*inputs)(const kit::Uri& location, const QVariantMap& params,
                        const QVariant& extra) = nullptr;
  int branch = -1;              // its place in the home shell; -1 stands outside
  bool asksBeforeExit = false;  // leaving it may be refused
  bool startsAnew = false;      // also for who is there already
};

struct Match {
  const Route* route = nullptr;
  QString path;  // without query
  QVariantMap inputs;
};

inline constexpr int branchCount = 7;

std::span<const Route> allRoutes();

// The shell's branches by their first location.
const Route& branchRoute(int branch);

// None for a location that no route matches.
std::optional<Match> match(const QString& location, const QVariant& extra = {});

}  // namespace router
