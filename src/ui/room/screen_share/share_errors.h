// What people read when sharing does not work.
#pragma once

#include <exception>

#include <QString>

namespace ui {

QString shareErrorText(const std::exception_ptr& error);

}  // namespace ui
