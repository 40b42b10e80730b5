// Opens a page above the present one.
#pragma once

#include <QUrl>
#include <QVariant>

#include "kit/state/container.h"
#include "kit/task.h"
#include "router/route_table.h"

namespace ui {

// The page's file.
QUrl pageSource(const router::Route& route);

// Whether the program's window shows the wide forms of screens.
bool isWindowWide();

// In a dialog over a wide window, else as a page that fills it. The page is a PageFrame, which has
// an `inDialog`. Ends with the value that the page is closed with.
kit::Task<QVariant> openPage(const kit::Container& container, QString location,
                             QVariant extra = {});

}  // namespace ui
