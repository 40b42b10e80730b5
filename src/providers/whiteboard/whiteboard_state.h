// What screens see of a meeting's whiteboard.
#pragma once

#include <memory>
#include <optional>

#include <QString>

#include "whiteboard/board.h"
#include "whiteboard/company.h"

namespace providers {

// Which board is open, as the service tells everybody.
struct WhiteboardSession {
  QString boardUuid;
  QString state = QStringLiteral("closed");
  std::optional<QString> title;
  std::int64_t epoch = 0;
  bool allowAllDraw = true;  // or only those who lead the meeting
  std::optional<QString> openedByChatId;
  std::int64_t openedAtMs = 0;
  std::optional<std::int64_t> breakoutRoomId;

  bool isOpen() const { return state == QStringLiteral("open") && !boardUuid.isEmpty(); }

  static WhiteboardSession fromJson(const kit::Json& json);
  kit::Json toJson() const;
  friend bool operator==(const WhiteboardSession&, const WhiteboardSession&) = default;
};

enum class WbTool { pen, highlighter, eraser, text, rect, ellipse, line, arrow, hand };

struct WbToolState {
  WbTool tool = WbTool::pen;
  std::uint32_t color = 0xFF2B2B2B;
  double width = 0.004;
  friend bool operator==(const WbToolState&, const WbToolState&) = default;
};

// The user's wish to close the board for everybody. It fails when the service does not answer.
enum class WbClosing { no, running, unsaved, failed };

struct WhiteboardState {
  std::optional<WhiteboardSession> session;
  // One board shared by successive states, so that no change copies it.
  std::shared_ptr<const whiteboard::WbBoard> board;
  int revision = 0;      // of the board
  int liveRevision = 0;  // of everything that is drawn
  whiteboard::Previews previews;
  whiteboard::Cursors cursors;
  WbToolState tool;
  QString myIdentity;  // in the media room; empty outside
  bool isModerator = false;
  bool isAbandoned = false;  // those who lead the meeting are gone
  bool canUndo = false;
  WbClosing closing = WbClosing::no;

  // What nobody can change or end any more leaves the stage.
  bool isOpen() const {
    return session && session->isOpen() && (session->allowAllDraw || !isAbandoned);
  }
  bool canDraw() const { return isOpen() && (session->allowAllDraw || isModerator); }

  // The revisions speak for what is drawn.
  friend bool operator==(const WhiteboardState& a, const WhiteboardState& b) {
    return a.session == b.session && a.board == b.board && a.revision == b.revision &&
           a.liveRevision == b.liveRevision && a.tool == b.tool && a.myIdentity == b.myIdentity &&
           a.isModerator == b.isModerator && a.isAbandoned == b.isAbandoned &&
           a.canUndo == b.canUndo && a.closing == b.closing;
  }
};

}  // namespace providers
