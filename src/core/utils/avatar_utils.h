// Profile pictures.
#pragma once

#include <optional>

#include <QByteArray>
#include <QString>

namespace core {

// The whole address of a picture that the service may name by its path alone.
std::optional<QString> resolveAvatarUrl(const QString& picture);

// By the picture's first bytes; JPEG when they say nothing.
QString detectImageContentType(const QByteArray& bytes);

// What stands for a missing picture: the first characters of the first and the last word, "?"
// without a name.
QString initialsOf(const QString& name);

}  // namespace core
