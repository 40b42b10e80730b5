// What the C library does with memory that the program no longer needs: by itself it keeps most of
// it, and each thread its own.
#pragma once

namespace platform {

// Call it before there are other threads.
void shareMemoryAmongThreads();

// After something large has ended. Done a little later, on another thread.
void giveMemoryBack();

}  // namespace platform
