// The panels that are open beside the stage, or over it in a narrow window, as lists for QML.
#pragma once

#include <QUrl>

#include "providers/room_view/room_view.h"
#include "ui/model/keyed_list_model.h"

namespace ui {

class OpenPanels {
 public:
  // Roles: panel, source, inputs.
  QAbstractListModel* docked() { return &docked_; }
  QAbstractListModel* sheet() { return &sheet_; }

  void show(const providers::RoomView& view, const QString& meetingId, bool isHost);

 private:
  struct Row {
    int panel;
    QUrl source;
    QVariantMap inputs;
  };
  using List = KeyedListModel<Row>;
  static List::Value key();
  static QList<List::Column> columns();

  List docked_{key(), columns()};
  List sheet_{key(), columns()};
};

// A component of another module below Palvora/Pages ("Chat/ChatPanel").
QUrl partOfProgram(const QString& name);

}  // namespace ui
