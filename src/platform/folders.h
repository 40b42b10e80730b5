// Where this user's files of the program are.
#pragma once

#include <QString>

namespace platform {

// For settings; made when it is missing.
QString configFolder();

// For what can be made again.
QString cacheFolder();

// For what the user is to find again; made when it is missing.
QString downloadsFolder();
QString videosFolder();

}  // namespace platform
