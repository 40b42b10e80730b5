// The base of a list that the service gives page by page.
#pragma once

#include "ui/model/list_page_model.h"

namespace ui {

class PagedListModel : public ListPageModel {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("every list has its own model")
  Q_PROPERTY(int page READ page WRITE setPage NOTIFY changed FINAL)  // from 0
  Q_PROPERTY(int pageSize READ pageSize WRITE setPageSize NOTIFY changed FINAL)
  Q_PROPERTY(int total READ total NOTIFY changed FINAL)  // rows on all pages
  // Rows on a page: the service may give fewer or more than it is asked for.
  Q_PROPERTY(int perPage READ perPage NOTIFY changed FINAL)

 public:
  int page() const { return page_; }
  void setPage(int page);
  int pageSize() const { return pageSize_; }
  void setPageSize(int size);
  int total() const { return total_; }
  int perPage() const { return perPage_; }

 protected:
  // Shows the page that page() and pageSize() name.
  virtual void ask() = 0;
  // For what somebody searches for: the same once more is read anew.
  void askFromTheFirst();
  // The rows are there, but for some that cannot be read; the last page may have gone meanwhile.
  void setTotal(int total, int unreadable = 0);

 private:
  int page_ = 0;
  int pageSize_ = 10;
  int total_ = 0;
  int perPage_ = pageSize_;
};

}  // namespace ui
