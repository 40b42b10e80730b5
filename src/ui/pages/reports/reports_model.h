// The meetings that were held, page by page, and their export.
#pragma once

#include "data/models/report.h"
#include "ui/model/errand.h"
#include "ui/model/paged_list_model.h"
#include "ui/pickers/date_range.h"

namespace ui {

class ReportsModel : public PagedListModel {
  Q_OBJECT
  QML_ELEMENT
  // Counts from apply() on.
  Q_PROPERTY(QString meetingId READ meetingId WRITE setMeetingId NOTIFY changed FINAL)
  Q_PROPERTY(ui::DateRange range READ range WRITE setRange NOTIFY changed FINAL)
  Q_PROPERTY(bool exporting READ exporting NOTIFY changed FINAL)

 public:
  ReportsModel();

  QAbstractListModel* rows() override { return &meetings_; }

  const QString& meetingId() const { return draft_.meetingId; }
  void setMeetingId(const QString& id);
  DateRange range() const;
  void setRange(const DateRange& range);
  Q_INVOKABLE void apply();

  bool exporting() const { return export_.isRunning(); }
  Q_INVOKABLE void exportAll();
  Q_INVOKABLE void openParticipants(int row);

 protected:
  void start() override;
  void ask() override;
  bool narrowed() const override { return !applied_.meetingId.isEmpty(); }

 private:
  KeyedListModel<data::MeetingReportRow> meetings_;
  data::ReportFilter draft_;
  data::ReportFilter applied_;
  Errand export_{*this};
};

}  // namespace ui
