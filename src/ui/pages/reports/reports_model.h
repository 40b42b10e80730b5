// The meetings that were held, page by page, and their export.
#pragma once

#include "data/models/report.h"
#include "ui/model/list_page_model.h"
#include "ui/pickers/date_range.h"

namespace ui {

class ReportsModel : public ListPageModel {
  Q_OBJECT
  QML_ELEMENT
  // What is chosen counts from apply() on.
  Q_PROPERTY(QString meetingId READ meetingId WRITE setMeetingId NOTIFY changed FINAL)
  Q_PROPERTY(ui::DateRange range READ range WRITE setRange NOTIFY changed FINAL)
  Q_PROPERTY(QString rangeText READ rangeText NOTIFY changed FINAL)
  Q_PROPERTY(int page READ page WRITE setPage NOTIFY changed FINAL)
  Q_PROPERTY(int pageSize READ pageSize WRITE setPageSize NOTIFY changed FINAL)
  Q_PROPERTY(int total READ total NOTIFY changed FINAL)
  Q_PROPERTY(bool exporting READ exporting NOTIFY changed FINAL)

 public:
  ReportsModel();

  QAbstractListModel* rows() override { return &meetings_; }

  const QString& meetingId() const { return draft_.meetingId; }
  void setMeetingId(const QString& id);
  DateRange range() const;
  void setRange(const DateRange& range);
  QString rangeText() const;
  Q_INVOKABLE void apply();

  int page() const { return int(applied_.page); }
  void setPage(int page);
  int pageSize() const { return int(applied_.size); }
  void setPageSize(int size);
  int total() const { return total_; }

  bool exporting() const { return exporting_; }
  Q_INVOKABLE void exportAll();
  Q_INVOKABLE void openParticipants(qint64 sessionId);

 protected:
  void start() override;

 private:
  void ask(data::ReportFilter filter);
  kit::Task<> runExport();

  KeyedListModel<data::MeetingReportRow> meetings_;
  data::ReportFilter draft_;
  data::ReportFilter applied_;
  int total_ = 0;
  bool exporting_ = false;
};

}  // namespace ui
