// What a person's metadata and identity say about him.
#pragma once

#include "media/media_types.h"

namespace ui {

// The key of his account for the service; empty when nobody knows it.
QString canonicalIdOf(const media::Participant& person);
// "host" or "cohost", as the service has written it.
bool hasRole(const media::Participant& person, const QString& role);

}  // namespace ui
