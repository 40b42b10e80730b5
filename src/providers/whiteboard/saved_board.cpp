#include "providers/whiteboard/saved_board.h"

#include "kit/worker.h"
#include "whiteboard/painter.h"

namespace providers {
namespace {

using whiteboard::WbBoard;

// A large board takes a while to read, to write and to paint: not on the window's thread.
kit::Task<SavedBoard::Content> contentOf(kit::Json json) {
  return kit::inWorker([json = std::move(json)]() -> SavedBoard::Content {
    return std::make_shared<const WbBoard>(WbBoard::fromJson(json));
  });
}

}  // namespace

kit::Task<SavedBoard::Content> SavedBoard::read(bool isOpen) const {
  try {
    const auto live =
        co_await contentOf(co_await service->fetchLiveBoard(meetingId, uuid, chatToken));
    if (!live->marks().isEmpty()) co_return live;
  } catch (const core::ApiException& failure) {
    if (!isMissing(failure)) throw;
  }
  std::optional<kit::Json> saved;
  try {
    saved = co_await service->fetchSavedBoard(meetingId, uuid);
  } catch (const core::ApiException& failure) {
    if (!isOpen || !isFinal(failure)) throw;
  }
  if (!saved) co_return nullptr;
  co_return co_await contentOf(*std::move(saved));
}

kit::Task<> SavedBoard::write(Content board) const {
  const auto snapshot = co_await kit::inWorker([board, title = title] {
    return data::WhiteboardSnapshot{kit::toJsonBytes(board->toJson()), board->marks().size(), title,
                                    whiteboard::renderBoardPng(board->marks())};
  });
  co_await service->uploadSnapshot(meetingId, uuid, snapshot, chatToken);
}

bool isFinal(const std::exception& failure) {
  constexpr int statuses[] = {400, 401, 403, 410, 413};
  const auto* const refusal = dynamic_cast<const core::ApiException*>(&failure);
  return refusal && refusal->statusCode && std::ranges::count(statuses, *refusal->statusCode) > 0;
}

bool isMissing(const std::exception& failure) {
  const auto* const refusal = dynamic_cast<const core::ApiException*>(&failure);
  return refusal && refusal->statusCode == 404;
}

}  // namespace providers
