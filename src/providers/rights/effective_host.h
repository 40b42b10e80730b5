// Who leads a meeting: its host, and whoever helps as a co-host.
#pragma once

#include <QSet>

#include "kit/state/container.h"

namespace media {
struct Participant;
}

namespace providers {

// Whether somebody does, as everybody in the media room sees it.
bool leadsMeeting(const media::Participant& participant, const QSet<QString>& coHosts);

// Whether the local user does.
extern const kit::Provider<bool> effectiveHostProvider;

}  // namespace providers
