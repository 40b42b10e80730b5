// How marks look: the same on screen and in the exported picture.
#pragma once

#include "whiteboard/board.h"
#include "whiteboard/viewport.h"

class QPainter;

namespace whiteboard {

inline constexpr std::uint32_t paperColor = 0xFFFDFDFD;

// Onto a surface of this size, under the painter's transform. Where the painter is clipped, only
// what can be seen is worked out. Highlighters need an opaque ground.
void paintOp(QPainter& painter, QSizeF size, const WbOp& op);

// Everything that paintOp touches, on the same surface.
QRectF paintedArea(const WbOp& op, QSizeF size);

// What the marks cover, in board units.
std::optional<QRectF> contentBounds(const Marks& marks);

// The whole drawing as a PNG; empty when that fails. Callable from any thread.
QByteArray renderBoardPng(const Marks& marks);

}  // namespace whiteboard
