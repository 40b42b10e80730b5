// What people take along to other programs.
#pragma once

#include <QClipboard>
#include <QGuiApplication>

#include "ui/widgets/toasts.h"

namespace ui {

inline void copyToClipboard(const QString& text) { QGuiApplication::clipboard()->setText(text); }
// And says so.
inline void copyToClipboard(const QString& text, const QString& message) {
  copyToClipboard(text);
  showAppToast(message);
}

}  // namespace ui
