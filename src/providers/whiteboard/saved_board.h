// The service's copy of one board.
#pragma once

#include "data/repositories/whiteboard_repository.h"
#include "whiteboard/board.h"

namespace providers {

struct SavedBoard {
  using Content = std::shared_ptr<const whiteboard::WbBoard>;

  std::shared_ptr<data::WhiteboardRepository> service;
  QString meetingId, uuid, title, chatToken;

  // Of an open board. Without marks when nobody has saved any.
  kit::Task<Content> readLive() const;
  // Also of a closed one, which may have no live copy any more.
  kit::Task<Content> read() const;
  // Replaces the whole copy: whoever writes has read before.
  kit::Task<> write(Content board) const;
};

// A refusal that waiting does not change.
bool isFinal(const std::exception& failure);

}  // namespace providers
