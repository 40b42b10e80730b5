// The whiteboard's tools: which there are for whom, and what they do.
#pragma once

#include <QtQml/qqmlregistration.h>
#include <QColor>

#include "providers/whiteboard/whiteboard_controller.h"
#include "ui/model/page_model.h"

namespace ui {

class WhiteboardToolbarModel : public PageModel {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QString meetingId MEMBER meetingId_ REQUIRED)
  Q_PROPERTY(bool canDraw READ canDraw NOTIFY changed FINAL)
  Q_PROPERTY(bool canUndo READ canUndo NOTIFY changed FINAL)
  Q_PROPERTY(bool leads READ leads NOTIFY changed FINAL)
  Q_PROPERTY(bool closing READ isClosing NOTIFY changed FINAL)
  Q_PROPERTY(QString board READ board NOTIFY changed FINAL)
  Q_PROPERTY(bool allowsAll READ allowsAll NOTIFY changed FINAL)
  // "pen", "highlighter", "eraser", "text", "rect", "ellipse", "line", "arrow" or "hand".
  Q_PROPERTY(QString tool READ tool WRITE setTool NOTIFY changed FINAL)
  Q_PROPERTY(QColor color READ color WRITE setColor NOTIFY changed FINAL)
  // Index in the widths thin, medium and thick; -1 for any other width.
  Q_PROPERTY(int strokeWidth READ strokeWidth WRITE setStrokeWidth NOTIFY changed FINAL)
  Q_PROPERTY(int zoomPercent READ zoomPercent NOTIFY changed FINAL)
  Q_PROPERTY(bool isDefaultView READ isDefaultView NOTIFY changed FINAL)

 public:
  bool canDraw() const { return shown_.canDraw(); }
  bool canUndo() const { return shown_.canUndo && shown_.canDraw(); }
  bool leads() const { return shown_.isModerator; }
  bool isClosing() const { return shown_.closing == providers::WbClosing::running; }
  QString board() const { return board_->boardUuid(); }
  bool allowsAll() const { return !shown_.session || shown_.session->allowAllDraw; }
  QString tool() const;
  void setTool(const QString& name);
  QColor color() const { return QColor::fromRgba(shown_.tool.color); }
  void setColor(const QColor& color);
  int strokeWidth() const;
  void setStrokeWidth(int index);
  int zoomPercent() const { return view_.percent(); }
  bool isDefaultView() const { return view_.isDefault(); }

  Q_INVOKABLE void undo() { board_->undo(); }
  Q_INVOKABLE void zoomIn() { board_->zoomBy(1.25); }
  Q_INVOKABLE void zoomOut() { board_->zoomBy(0.8); }
  Q_INVOKABLE void fit() { board_->fitToContent(); }
  Q_INVOKABLE void resetView() { board_->resetView(); }

  // For those who lead the meeting.
  Q_INVOKABLE void allowAll(bool allow) { board_->setAllowAllDraw(allow); }
  Q_INVOKABLE void clear();
  Q_INVOKABLE void clearParticipantInk() { board_->clearParticipantInk(); }
  Q_INVOKABLE void closeBoard();  // asks first

 protected:
  void start() override;

 private:
  void show(providers::WhiteboardState state);

  QString meetingId_;
  std::shared_ptr<providers::WhiteboardController> board_;
  providers::WhiteboardState shown_;  // without the drawing
  whiteboard::WbViewport view_;
};

}  // namespace ui
