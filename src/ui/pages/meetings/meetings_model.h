// The page of all meetings: which list is open, what it is narrowed to, which meeting is looked at.
#pragma once

#include "data/models/meeting_session.h"
#include "kit/clock.h"
#include "meeting_row.h"
#include "ui/model/list_page_model.h"
#include "ui/pickers/date_range.h"

namespace ui {

class MeetingsModel : public ListPageModel {
  Q_OBJECT
  QML_ELEMENT
  // The lists of a narrow window: fewer, by days, each with filters of its own.
  Q_PROPERTY(bool narrow READ isNarrow WRITE setNarrow NOTIFY changed FINAL)
  Q_PROPERTY(int tab READ tab WRITE setTab NOTIFY changed FINAL)
  Q_PROPERTY(ui::MeetingsModel::Role role READ role WRITE setRole NOTIFY changed FINAL)
  Q_PROPERTY(ui::DateRange range READ range NOTIFY changed FINAL)
  Q_PROPERTY(bool withRecording READ withRecording WRITE setWithRecording NOTIFY changed FINAL)
  Q_PROPERTY(bool withTranscript READ withTranscript WRITE setWithTranscript NOTIFY changed FINAL)
  Q_PROPERTY(bool filtered READ filtered NOTIFY changed FINAL)
  // The values of one meeting, by the names of the rows'; empty without one.
  Q_PROPERTY(QVariantMap highlight READ highlight NOTIFY changed FINAL)
  Q_PROPERTY(QVariantMap shown READ shown NOTIFY changed FINAL)
  Q_PROPERTY(QVariantList shownFacts READ shownFacts NOTIFY changed FINAL)
  Q_PROPERTY(bool selected READ selected NOTIFY changed FINAL)
  // Per cent of the recordings that are on their way, by the row's key.
  Q_PROPERTY(QVariantMap downloads READ downloads NOTIFY downloadsChanged FINAL)

 public:
  enum Tab { Upcoming, Recurring, Previous, PersonalRoom };
  Q_ENUM(Tab)
  enum class Role { Any, Host, Participant };
  Q_ENUM(Role)

  MeetingsModel();

  QAbstractListModel* rows() override { return &meetings_; }
  void loadMore() override;

  bool isNarrow() const { return narrow_; }
  void setNarrow(bool narrow);
  int tab() const { return int(filter().tab); }
  void setTab(int tab);
  Role role() const;
  void setRole(Role role);
  DateRange range() const;
  // Without a start there is no limit.
  Q_INVOKABLE void setRange(const ui::DateRange& range);
  Q_INVOKABLE void resetFilter();
  bool withRecording() const { return filter().withRecording; }
  void setWithRecording(bool only);
  bool withTranscript() const { return filter().withTranscript; }
  void setWithTranscript(bool only);
  bool filtered() const;

  QVariantMap highlight() const { return highlight_; }
  QVariantMap shown() const;
  QVariantList shownFacts() const;
  bool selected() const;
  Q_INVOKABLE void select(const QString& rowKey);

  Q_INVOKABLE void copyLink(const QString& rowKey);
  Q_INVOKABLE void share(const QString& rowKey);
  Q_INVOKABLE void openChat(const QString& rowKey);
  // Fetches the recording, or stops fetching it.
  Q_INVOKABLE void download(const QString& rowKey);
  const QVariantMap& downloads() const { return downloads_; }

 Q_SIGNALS:
  void downloadsChanged();

 protected:
  void start() override;
  // The shell keeps the list fresh.
  void readAgain() override {}
  bool hasMore() const override;
  bool narrowed() const override { return filtered(); }

 private:
  providers::MeetingFilter filter() const;
  void setNarrowFilter(const providers::NarrowFilter& filter);
  std::optional<QString> userId() const;

  // Follows the list that the open tab shows.
  void followList();
  void fill(const QList<data::MeetingModel>& all);
  void lookFurther();
  void readSessions(int limit);
  QString dayOf(const data::MeetingModel& meeting, providers::DayGroup group) const;
  const MeetingRow* find(const QString& rowKey) const;
  const MeetingRow* shownRow() const;

  kit::Task<> fetchRecording(data::MeetingModel meeting);

  MeetingRows meetings_;
  QVariantMap highlight_;
  bool narrow_ = false;
  bool started_ = false;
  bool followsPast_ = false;
  QMap<QString, QString> fetching_;  // the download's key by the row's
  QVariantMap downloads_;
  kit::Timer minute_;
};

}  // namespace ui
