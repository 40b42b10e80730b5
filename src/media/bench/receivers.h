// Three ways to receive every video of a room: with nothing but the media library, with this
// program's client, and with its whole way into a meeting.
#pragma once

#include <functional>

#include <QString>

namespace media_bench {

// All call the function for each decoded picture, on any thread, and keep receiving to the end of
// the process.
void receiveWithClient(const QString& url, const QString& token, std::function<void()> picture);
void receiveBare(const QString& url, const QString& token, std::function<void()> picture);
void receiveInMeeting(const QString& service, const QString& meeting,
                      std::function<void()> picture);

}  // namespace media_bench
