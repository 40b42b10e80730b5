// Whether a browser view may be made. It ends the whole program where it finds no way to shut its
// pages in, so ask before.
#pragma once

namespace platform {

bool canEmbedBrowser();

}  // namespace platform
