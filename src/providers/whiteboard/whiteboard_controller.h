// One meeting's whiteboard: turns what people do into operations, keeps everybody's board equal,
// and knows who may draw.
//
// The service tells which board is open. Drawing goes from person to person over the media room;
// the service keeps a copy for those who come later.
#pragma once

#include "kit/rate_limit.h"
#include "kit/state/notifier.h"
#include "media/media_client.h"
#include "providers/whiteboard/whiteboard_state.h"
#include "whiteboard/erased.h"
#include "whiteboard/viewport.h"

namespace services {
struct StompFrame;
}

namespace providers {

class BoardSync;
class InkChannel;
class KeptDrawings;

class WhiteboardController : public kit::Notifier<WhiteboardState> {
 public:
  explicit WhiteboardController(QString meetingId) : meetingId_(std::move(meetingId)) {}
  ~WhiteboardController() override;

  // Whoever asks the user something about a board remembers it: the answer is about no other one.
  QString boardUuid() const { return state().session ? state().session->boardUuid : QString(); }

  // --- For those who lead the meeting; the others' calls do nothing ---
  bool open();  // false without a line to the service
  // Saves the board before it closes for everybody. The state tells how that goes: what cannot be
  // saved stays open, unless the user knows.
  kit::Task<> close(bool evenUnsaved = false);
  // The meeting ends for everybody: saves and closes the board. Failures hold nobody up.
  kit::Task<> saveLast();
  // Once the service tells of it, the board is empty for everybody. False without a line to it.
  bool clear();
  void setAllowAllDraw(bool allow);
  void clearParticipantInk();  // all that was not drawn by hosts

  // --- Drawing, at points of the board ---
  void beginStroke(QPointF at);
  void extendStroke(QPointF at);
  void endStroke();
  void cancelStroke();
  void addShape(whiteboard::WbShapeKind kind, QPointF a, QPointF b);
  void addText(const QString& text, QPointF at);
  void undo();
  // None when the pointer has left the board.
  void sendCursor(std::optional<QPointF> at);
  // The stroke that is being drawn here.
  const std::optional<whiteboard::WbOp>& activeStroke() const { return activeStroke_; }

  // --- Tools and view ---
  void setTool(WbTool tool);
  void setColor(std::uint32_t color);
  void setWidth(double width);
  whiteboard::WbViewport viewport() const;
  void setViewport(const whiteboard::WbViewport& view);
  void zoomBy(double factor);
  void resetView() { setViewport({}); }
  void fitToContent();

  // --- What happens around the board ---
  // Asks the service to tell the session again, and so many times more while it is silent.
  void requestSync(int more = 2);
  void attachRoom(std::shared_ptr<media::MediaRoom> room);
  void onRoomChanged(std::optional<std::int64_t> breakoutRoomId);
  void setModerator(bool isModerator);
  void onWebSocketConnected() { requestSync(); }
  void onSession(const WhiteboardSession& session);

 protected:
  WhiteboardState build() override;

 private:
  void followSurroundings();
  void followRoom();

  void onFrame(const services::StompFrame& frame);
  void openBoard(const WhiteboardSession& session);
  void takeBack();
  void leaveBoard();
  void letGoOfBoard(bool othersHaveAll);
  bool send(const WhiteboardSession& session);
  void setClosing(WbClosing closing);
  void reset(std::int64_t epoch);

  void onRoomEvent(const media::RoomEvent& event);
  void receive(const media::event::DataReceived& packet);
  void receiveCommitted(const kit::Json& packet, const QString& sender);
  bool isModerator(const QString& identity) const;

  std::int64_t newTime() const;
  whiteboard::WbOp newOp(decltype(whiteboard::WbOp::what) what);
  bool take(const QList<whiteboard::WbOp>& ops, whiteboard::Erases erases);
  void commit(const QList<whiteboard::WbOp>& ops);
  void erase(const QStringList& ids);
  void eraseTowards(QPointF at);
  void sendPreview();

  // New states: of the board, of what is being drawn, of anything else.
  void boardChanged();
  void liveChanged();
  template <typename Change>
  void change(Change&& change);

  const QString meetingId_;
  std::shared_ptr<kit::Clock> clock_;
  std::shared_ptr<whiteboard::WbBoard> board_;
  whiteboard::WbCompany company_;
  whiteboard::WbChunkAssembler assembler_;
  // What is drawn for good may come in a heap: after an outage everybody sends the last of it
  // again.
  kit::SenderLimit liveAllowed_{{.burst = 60, .perSecond = 60}, {.burst = 400, .perSecond = 400}};
  kit::SenderLimit marksAllowed_{{.burst = 1000, .perSecond = 50},
                                 {.burst = 3000, .perSecond = 200}};
  std::shared_ptr<InkChannel> channel_;
  std::shared_ptr<BoardSync> sync_;  // while a board is open
  bool hasLed_ = false;              // since it was opened; who leaves loses his rights first
  std::shared_ptr<KeptDrawings> kept_;
  QString chatToken_;

  std::optional<whiteboard::WbOp> activeStroke_;
  qsizetype previewed_ = 0;  // points of it that the others have
  std::optional<kit::Duration> lastPreview_, lastCursor_;
  std::optional<QPointF> erasedAt_;  // while the eraser is down
  whiteboard::WbErased erased_;
  int lastId_ = 0;
  QString toClose_;  // the board whose end could not be told: it ends when the channel is back

  std::optional<std::int64_t> breakoutRoomId_;
  std::shared_ptr<media::MediaRoom> room_;
  media::Tap roomEvents_;
  kit::Subscription frames_, leaders_, alive_, view_;
  kit::Generation closings_;
  kit::Timer reaper_, farewell_, answer_, silence_;
};

// By meeting.
extern const kit::Family<kit::NotifierProvider<WhiteboardController>, QString>
    whiteboardNotifierProvider;
// The part of the board that is seen here.
extern const kit::Family<kit::Cell<whiteboard::WbViewport>, QString> whiteboardViewportProvider;

}  // namespace providers
