// Who took part in a meeting: a line for each visit, or one for each person.
#pragma once

#include "data/models/report.h"
#include "ui/model/errand.h"
#include "ui/model/list_page_model.h"

namespace ui {

class ParticipantReportModel : public ListPageModel {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QString meetingId MEMBER meetingId_ FINAL)
  Q_PROPERTY(QVariant sessionId MEMBER sessionId_ FINAL)  // a number, or none for all sessions
  Q_PROPERTY(bool unique READ unique WRITE setUnique NOTIFY changed FINAL)
  Q_PROPERTY(bool exporting READ exporting NOTIFY changed FINAL)

 public:
  ParticipantReportModel();

  QAbstractListModel* rows() override { return &people_; }
  bool unique() const { return unique_; }
  void setUnique(bool unique);
  bool exporting() const { return export_.isRunning(); }
  Q_INVOKABLE void exportAll();

 protected:
  void start() override;

 private:
  data::ParticipantReportArgs asked() const;

  QString meetingId_;
  QVariant sessionId_;
  bool unique_ = false;
  Errand export_{*this};
  KeyedListModel<data::ParticipantReportRow> people_;
};

}  // namespace ui
