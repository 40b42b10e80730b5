// What people read when a camera or a microphone refuses, or something else does.
#pragma once

#include <exception>

#include <QString>

namespace ui {

// The fallback stands for everything that says nothing about devices.
QString deviceErrorText(const std::exception_ptr& error, const QString& fallback);

}  // namespace ui
