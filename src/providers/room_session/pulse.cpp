#include "providers/room_session/pulse.h"

#include <utility>

using namespace std::chrono_literals;

namespace providers {
namespace {

// While everybody is silent nothing comes but answers, and one of them can get lost.
constexpr kit::Duration longestPause = 3500ms;
constexpr quint64 unanswered = 3;

}  // namespace

void Pulse::begin(kit::Duration now) {
  before_.reset();
  last_ = now;
  isMissing_ = false;
}

void Pulse::take(media::SignsOfLife signs, kit::Duration now) {
  const auto before = std::exchange(before_, signs);
  if (!before) askedThen_ = signs.asked;
  if (before && signs.received > before->received) {
    askedThen_ = signs.asked;
    last_ = now;
    isMissing_ = false;
  } else if (now - last_ >= longestPause && signs.asked >= askedThen_ + unanswered) {
    isMissing_ = true;
  }
}

}  // namespace providers
