#include "ui/model/keyed_list_model.h"

namespace ui {

KeyedListModelBase::KeyedListModelBase(const QList<QByteArray>& names, QObject* parent)
    : QAbstractListModel(parent) {
  for (int i = 0; i < names.size(); ++i) roleNames_[Qt::UserRole + i] = names[i];
}

}  // namespace ui
