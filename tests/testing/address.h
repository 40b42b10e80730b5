// An address of this computer that others could reach.
#pragma once

namespace media_test {

// The media library ignores loopback interfaces and then finds no way to the server. Makes an
// address when this computer has no other; false when that is not possible.
bool ensureAddress();

}  // namespace media_test
