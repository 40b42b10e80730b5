#include "ui/model/paged_list_model.h"

#include "kit/tasks.h"

namespace ui {

void PagedListModel::setPage(int page) {
  page_ = page;
  ask();
  Q_EMIT changed();
}

void PagedListModel::askFromTheFirst() {
  setPage(0);
  if (!loading() && !reloading()) reload();
}

void PagedListModel::setPageSize(int size) {
  pageSize_ = size;
  setPage(0);
}

void PagedListModel::setTotal(int total, int unreadable) {
  total_ = std::max(0, total);
  const int given = rows()->rowCount() + unreadable;
  if (page_ == 0) perPage_ = given > 0 && given < total_ ? given : std::max(given, pageSize_);
  const int last = total_ == 0 ? 0 : (total_ - 1) / perPage_;
  if (page_ > last)
    QMetaObject::invokeMethod(
        this, [this, last] { setPage(last); }, Qt::QueuedConnection);
}

}  // namespace ui
