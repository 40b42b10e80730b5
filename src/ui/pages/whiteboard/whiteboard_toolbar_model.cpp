#include "whiteboard_toolbar_model.h"

#include <algorithm>
#include <array>

#include "closing_whiteboard.h"
#include "kit/tasks.h"
#include "l10n/localization.h"
#include "ui/widgets/toasts.h"

using namespace Qt::StringLiterals;

namespace ui {
namespace {

// In the order of WbTool.
constexpr std::array toolNames{"pen",     "highlighter", "eraser", "text", "rect",
                               "ellipse", "line",        "arrow",  "hand"};
constexpr std::array widths{0.002, 0.004, 0.009};

}  // namespace

void WhiteboardToolbarModel::start() {
  const auto provider = providers::whiteboardNotifierProvider(meetingId_);
  keep(container().keep(provider));
  board_ = container().holder(provider);
  follow(provider, [this](const providers::WhiteboardState& state) { show(state); });
  follow(providers::whiteboardViewportProvider(meetingId_), [this](const auto& view) {
    view_ = view;
    Q_EMIT changed();
  });
}

// Tools have nothing to do with what is being drawn, which changes all the time.
void WhiteboardToolbarModel::show(providers::WhiteboardState state) {
  state.board.reset();
  state.revision = state.liveRevision = 0;
  state.previews.clear();
  state.cursors.clear();
  if (state == shown_) return;
  shown_ = std::move(state);
  Q_EMIT changed();
}

QString WhiteboardToolbarModel::tool() const {
  return QString::fromLatin1(toolNames[static_cast<std::size_t>(shown_.tool.tool)]);
}

void WhiteboardToolbarModel::setTool(const QString& name) {
  const auto found =
      std::ranges::find_if(toolNames, [&](const char* one) { return name == QLatin1String(one); });
  if (found != toolNames.end())
    board_->setTool(static_cast<providers::WbTool>(found - toolNames.begin()));
}

void WhiteboardToolbarModel::setColor(const QColor& color) { board_->setColor(color.rgba()); }

int WhiteboardToolbarModel::strokeWidth() const {
  const auto found = std::ranges::find(widths, shown_.tool.width);
  return found == widths.end() ? -1 : static_cast<int>(found - widths.begin());
}

void WhiteboardToolbarModel::setStrokeWidth(int index) {
  if (index >= 0 && index < std::ssize(widths))
    board_->setWidth(widths[static_cast<std::size_t>(index)]);
}

void WhiteboardToolbarModel::clear() {
  if (!board_->clear()) showAppToast(l10n::texts().room_connectingRealtime());
}

void WhiteboardToolbarModel::closeBoard() {
  kit::spawn(closeWhiteboard(container(), meetingId_), u"[room] closing the whiteboard"_s);
}

}  // namespace ui
