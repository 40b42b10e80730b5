// Ways to receive every video of a room: with nothing but the media library, with this program's
// client, with its whole session in a meeting, and as a user does, from page to page.
#pragma once

#include <functional>

#include <QString>

namespace media_bench {

struct Place {
  QString server, token;  // of the media room
  QString meeting;        // at the service that the environment names
};

struct Eyes {
  // The user wants in now: what came before does not count.
  std::function<void()> joining;
  // For each decoded picture, on any thread.
  std::function<void()> picture;
};

// All keep receiving to the end of the process.
void receiveBare(const Place& place, Eyes eyes);
void receiveWithClient(const Place& place, Eyes eyes);
void receiveInMeeting(const Place& place, Eyes eyes);
// The first picture counts when the window has drawn it.
void receiveOnPage(const Place& place, Eyes eyes);

}  // namespace media_bench
