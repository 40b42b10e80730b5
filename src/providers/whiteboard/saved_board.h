// The service's copy of one board.
#pragma once

#include "data/repositories/whiteboard_repository.h"
#include "whiteboard/board.h"

namespace providers {

struct SavedBoard {
  using Content = std::shared_ptr<const whiteboard::WbBoard>;

  std::shared_ptr<data::WhiteboardRepository> service;
  QString meetingId, uuid, title, chatToken;

  // An open board has a live copy. Of a closed one, and while that shows nothing, it is what was
  // saved last; none when the service does not show that. Not everybody may see closed boards,
  // which tells nothing about an open one.
  kit::Task<Content> read(bool isOpen) const;
  // Replaces the whole copy: whoever writes has read before.
  kit::Task<> write(Content board) const;
};

// A refusal that waiting hardly changes.
bool isFinal(const std::exception& failure);
// What is not there may come: a service that starts anew knows nothing for a while.
bool isMissing(const std::exception& failure);

}  // namespace providers
