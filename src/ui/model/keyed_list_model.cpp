#include "ui/model/keyed_list_model.h"

#include "l10n/localization.h"

namespace ui {

KeyedListModelBase::KeyedListModelBase(const QList<QByteArray>& names, QObject* parent)
    : QAbstractListModel(parent) {
  for (int i = 0; i < names.size(); ++i) roleNames_[Qt::UserRole + i] = names[i];
  connect(&l10n::Localization::instance(), &l10n::Localization::changed, this, [this] {
    if (count() > 0) Q_EMIT dataChanged(index(0), index(count() - 1));
  });
}

}  // namespace ui
