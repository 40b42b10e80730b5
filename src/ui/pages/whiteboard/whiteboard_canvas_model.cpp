#include "whiteboard_canvas_model.h"

#include <array>

#include <QColor>

#include "kit/tasks.h"
#include "l10n/localization.h"
#include "ui/widgets/clipboard.h"
#include "ui/widgets/modals.h"

namespace ui {
namespace {

using Board = std::shared_ptr<providers::WhiteboardController>;

QString boardOf(const Board& board) {
  const auto& state = board->state();
  return state.isOpen() ? state.session->boardUuid : QString();
}

// The board may be closed meanwhile, with the whole meeting or to all but its hosts: then the text
// is there to take along.
kit::Task<> askForText(Board board, QPointF at) {
  const QString asked = boardOf(board);
  const auto texts = l10n::texts();
  const auto answer =
      co_await kit::arrival(showAppTextInput({.title = texts.room_whiteboardAddText(),
                                              .label = texts.room_whiteboardTextLabel(),
                                              .maximumLength = 120,
                                              .confirmLabel = texts.commonAdd(),
                                              .owner = ModalOwner::Account}));
  const auto text = answer.value_or(std::nullopt);
  if (!text) co_return;
  const bool isOpen = board->alive() && boardOf(board) == asked;
  if (isOpen && board->state().canDraw()) co_return board->addText(*text, at);
  const QString reason = isOpen ? texts.room_whiteboardReadOnly() : texts.room_whiteboardClosed();
  const auto copies = co_await kit::arrival(showAppConfirm(reason, *text, texts.chat_copy()));
  if (copies.value_or(std::nullopt) == true) copyToClipboard(*text);
}

using Cursor = whiteboard::WbRemoteCursor;

// The same person always has the same colour, on every screen.
QColor colorOf(const QString& identity) {
  constexpr std::array<QRgb, 6> colors{0xFF2563EB, 0xFF16A34A, 0xFFDB2777,
                                       0xFFEA580C, 0xFF7C3AED, 0xFF0891B2};
  std::uint32_t hash = 2166136261;
  for (const char byte : identity.toUtf8()) hash = (hash ^ static_cast<uchar>(byte)) * 16777619;
  return QColor::fromRgb(colors[hash % colors.size()]);
}

}  // namespace

WhiteboardCanvasModel::WhiteboardCanvasModel()
    : cursors_([](const Cursor& cursor) { return cursor.identity; },
               {{"name", [](const Cursor& cursor) { return cursor.name; }},
                {"color", [](const Cursor& cursor) { return colorOf(cursor.identity); }},
                {"drawing", [](const Cursor& cursor) { return cursor.drawing; }},
                {"boardX", [](const Cursor& cursor) { return cursor.at.x(); }},
                {"boardY", [](const Cursor& cursor) { return cursor.at.y(); }}}) {}

void WhiteboardCanvasModel::start() {
  const auto provider = providers::whiteboardNotifierProvider(meetingId_);
  keep(container().keep(provider));
  board_ = container().holder(provider);
  gestures_ = std::make_unique<BoardGestures>(
      board_, [this](QPointF at) { askForText(board_, at).detach(); });
  follow(provider, [this](const providers::WhiteboardState& state) { show(state); });
  follow(providers::whiteboardViewportProvider(meetingId_), [this](const auto&) {
    Q_EMIT viewChanged();
    Q_EMIT inkChanged();
  });
}

void WhiteboardCanvasModel::show(const providers::WhiteboardState& state) {
  cursors_.setRows(state.cursors.values());
  Q_EMIT changed();
  Q_EMIT inkChanged();
}

bool WhiteboardCanvasModel::isPanning() const {
  return isReady() && board_->state().tool.tool == providers::WbTool::hand;
}

QRectF WhiteboardCanvasModel::view() const {
  if (!isReady()) return {0, 0, 1, 1};
  const auto view = viewport();
  return {view.offset, QSizeF(1, 1) / view.scale};
}

void WhiteboardCanvasModel::pinch(QPointF at, qreal factor) { gestures_->pinch(at, factor); }

QList<whiteboard::WbOp> WhiteboardCanvasModel::liveInk() const {
  auto ink = board_->state().previews.values();
  if (const auto& stroke = board_->activeStroke()) ink += *stroke;
  if (const auto shape = gestures_->shapePreview()) ink += *shape;
  return ink;
}

}  // namespace ui
