// What the account pages ask of names, addresses and passwords.
#pragma once

#include <utility>

#include "kit/task.h"
#include "ui/model/form_field.h"

namespace ui::rules {

// The last word is the last name; a single word is a first name.
std::pair<QString, QString> splitName(const QString& fullName);

Message fullName(const QString& text);
Message organization(const QString& text);  // may be left empty
Message newEmail(const QString& text);
Message knownEmail(const QString& text);
Message newUserName(const QString& text);

// At least eight characters; the service judges the rest.
Message newPassword(const QString& text);
// The same again, of another field.
FormField::Rule repeats(const FormField& password);

// Ends when the account has done it; throws what it refused.
kit::Task<> accepted(kit::Task<std::optional<QString>> change);

}  // namespace ui::rules
