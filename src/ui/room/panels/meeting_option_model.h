// What the host allows in the running meeting. One change at a time travels to the service; a row
// shows what the service holds.
#pragma once

#include <QtQml/qqmlregistration.h>

#include <QVariantList>

#include "data/models/meeting.h"
#include "ui/model/page_model.h"

namespace ui {

class MeetingOptionModel : public PageModel {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QString meetingId MEMBER meetingId_ FINAL)
  Q_PROPERTY(QString title READ title NOTIFY changed FINAL)
  Q_PROPERTY(bool loaded READ isLoaded NOTIFY changed FINAL)
  // The meeting could not be loaded.
  Q_PROPERTY(bool failed READ hasFailed NOTIFY changed FINAL)
  // {option, text, description, value, busy}: of the meeting, and of its participants.
  Q_PROPERTY(QVariantList doors READ doors NOTIFY changed FINAL)
  Q_PROPERTY(QVariantList permissions READ permissions NOTIFY changed FINAL)

 public:
  QString title() const;
  bool isLoaded() const { return meeting_.has_value(); }
  bool hasFailed() const;
  QVariantList doors() const;
  QVariantList permissions() const;

  Q_INVOKABLE void toggle(int option);
  Q_INVOKABLE void loadAgain();

 protected:
  void start() override;

 private:
  QVariantMap row(int option) const;
  kit::Task<> change(int option, data::MeetingModel meeting);

  QString meetingId_;
  // The last one known, also after a change that failed.
  std::optional<data::MeetingModel> meeting_;
  std::optional<int> changing_;
};

}  // namespace ui
