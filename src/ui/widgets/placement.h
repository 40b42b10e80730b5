// Where menus and small dialogs open beside the control that opened them. All rectangles are in
// window coordinates.
#pragma once

#include <QObject>
#include <QPointF>
#include <QQmlEngine>
#include <QRectF>
#include <QSizeF>

namespace ui {

class Placement : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_SINGLETON
 public:
  // The most room a menu can get: below the anchor or above it, whichever is larger.
  Q_INVOKABLE static QSizeF menuLimit(const QRectF& anchor, const QSizeF& window, qreal gap);
  // Below the anchor if the panel fits, else above (or the other way round), never closer than 8 to
  // an edge.
  Q_INVOKABLE static QPointF menuPosition(const QRectF& anchor, const QSizeF& window,
                                          const QSizeF& panel, qreal gap, bool rightToLeft,
                                          bool preferAbove = false);

  // The same for a dialog beside a control; without an anchor (empty) it stands in the middle.
  Q_INVOKABLE static qreal dialogLimit(const QRectF& anchor, const QSizeF& window);
  Q_INVOKABLE static QPointF dialogPosition(const QRectF& anchor, const QSizeF& window,
                                            const QSizeF& panel);
};

}  // namespace ui
