// The home page: the next meetings, the time of day, and who is at home here.
#pragma once

#include "data/models/meeting.h"
#include "data/models/user.h"
#include "kit/clock.h"
#include "ui/model/list_page_model.h"

namespace ui {

class HomeModel : public ListPageModel {
  Q_OBJECT
  QML_ELEMENT
  // "8:05", "PM" and "Friday, January 9, 2026"
  Q_PROPERTY(QString clock READ clock NOTIFY clockChanged FINAL)
  Q_PROPERTY(QString halfOfDay READ halfOfDay NOTIFY clockChanged FINAL)
  Q_PROPERTY(QString date READ date NOTIFY clockChanged FINAL)
  Q_PROPERTY(QString today READ today NOTIFY clockChanged FINAL)
  Q_PROPERTY(QString personalMeetingId READ personalMeetingId NOTIFY changed FINAL)
  Q_PROPERTY(QString initials READ initials NOTIFY changed FINAL)
  Q_PROPERTY(QString pictureUrl READ pictureUrl NOTIFY changed FINAL)

 public:
  HomeModel();

  QAbstractListModel* rows() override { return &meetings_; }

  QString clock() const;
  QString halfOfDay() const;
  QString date() const;
  QString today() const;
  QString personalMeetingId() const { return user_ ? user_->formattedPmi() : QString(); }
  QString initials() const { return user_ ? user_->initials() : QString(); }
  QString pictureUrl() const {
    return user_ ? user_->profilePictureUrl.value_or(QString()) : QString();
  }

 Q_SIGNALS:
  void clockChanged();

 protected:
  void start() override;
  // The shell keeps the list fresh.
  void readAgain() override {}
  void languageChanged() override;

 private:
  // A meeting as one user sees it.
  struct Row {
    data::MeetingModel meeting;
    bool mine = false;
    friend bool operator==(const Row&, const Row&) = default;
  };
  static QList<KeyedListModel<Row>::Column> columns();
  // What comes next changes as the time passes.
  void tick();

  KeyedListModel<Row> meetings_;
  std::optional<data::UserModel> user_;
  QDateTime now_;
  kit::Timer ticking_;
};

}  // namespace ui
