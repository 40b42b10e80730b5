// What people read when a camera, a microphone or anything else of the room refuses.
#pragma once

#include <exception>

#include <QString>

namespace ui {

// The fallback stands for everything that says nothing about devices.
QString roomErrorText(const std::exception_ptr& error, const QString& fallback);

}  // namespace ui
