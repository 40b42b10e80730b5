// Recordings and whiteboards as files: what they are called and how they come onto the disk.
#pragma once

#include "data/models/meeting_session.h"
#include "data/repositories/whiteboard_repository.h"
#include "kit/state/container.h"

namespace providers {

enum class BoardFormat { picture, data };

QString fileNameOf(const data::Recording& recording);
QString fileNameOf(const data::WhiteboardSummary& board, BoardFormat format);

enum class RecordingUse { play, download };
// Where the browser has it; none when it must be fetched from the service.
std::optional<QString> webAddressOf(const data::Recording& recording, RecordingUse use);

// Under these keys downloadsProvider tells how far they are, and cancels them.
QString downloadKey(const data::Recording& recording);
QString downloadKey(const data::WhiteboardSummary& board, BoardFormat format);

// The new file's path; none when it was cancelled. They throw when it cannot be had.
using NewPath = kit::Task<std::optional<QString>>;
NewPath downloadRecording(const kit::state::Reader& values, const QString& meetingUuid,
                          const data::Recording& recording);
NewPath downloadBoard(const kit::state::Reader& values, const QString& meetingUuid,
                      const data::WhiteboardSummary& board, BoardFormat format);

}  // namespace providers
