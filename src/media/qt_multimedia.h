// Makes Qt's multimedia safe to use.
#pragma once

namespace media {

// Qt takes cameras through PipeWire where a plugin for that is installed, and then hands out
// pictures whose memory is gone, which ends the program. This lets it take them directly, as it
// does elsewhere, and list each of them once. Has to come before the first use of any part of Qt's
// multimedia; may take a while, and may be called on any thread, again, too.
void prepareQtMultimedia();

}  // namespace media
