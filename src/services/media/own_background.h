// Pictures of the user's own as camera backgrounds. The program keeps a copy, so that it does not
// matter what becomes of the file, or whether the engine reads its format.
#pragma once

#include <functional>

#include <QFuture>

#include "data/models/background_effect.h"

namespace services {

// Nothing when the file is no picture. Works on a thread of its own.
QFuture<std::optional<data::BackgroundEffect>> keepOwnBackground(const QString& path);

// Removes the copies that nobody uses, by their file names.
void forgetBackgrounds(const std::function<bool(const QString& fileName)>& isUsed);

}  // namespace services
