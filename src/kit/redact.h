// The one place that knows what a secret looks like: nothing secret reaches a log or a screen.
#pragma once

#include <QString>

#include "kit/json.h"

namespace kit {

// Whether a field of this name holds a secret ("accessToken", "newPassword", "clientSecret", …).
bool isSecretField(QStringView name);

// Replaces the value behind every secret's name ("token: abc", "password=abc") by ": ***", and
// bearer tokens and three-part tokens wherever they stand.
QString redactSecrets(const QString& text);

// Only what is a token by its form, for texts whose other words must stay as they are.
QString redactTokens(const QString& text);

// Replaces the values of secret fields at any depth by "<redacted>".
Json redactSecrets(const Json& value);

}  // namespace kit
