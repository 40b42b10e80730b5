// What the host allows in the running meeting. One change at a time travels to the service; the
// next ones wait for it.
#pragma once

#include "kit/tasks.h"
#include "providers/meetings/meeting_details.h"
#include "ui/forms/switch_table.h"

namespace ui {

class MeetingOptionModel : public PageModel {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QString meetingId MEMBER meetingId_ FINAL)
  Q_PROPERTY(QString title READ title NOTIFY changed FINAL)
  Q_PROPERTY(bool loaded READ isLoaded NOTIFY changed FINAL)
  // The meeting could not be loaded.
  Q_PROPERTY(bool failed READ hasFailed NOTIFY changed FINAL)
  // What is allowed in the meeting, and what to its participants.
  Q_PROPERTY(ui::SwitchTable* doors READ doors CONSTANT FINAL)
  Q_PROPERTY(ui::SwitchTable* permissions READ permissions CONSTANT FINAL)

 public:
  MeetingOptionModel();

  QString title() const;
  bool isLoaded() const;
  bool hasFailed() const;
  SwitchTable* doors() { return &doors_; }
  SwitchTable* permissions() { return &permissions_; }

  Q_INVOKABLE void loadAgain();

 protected:
  void start() override;

 private:
  auto details() const { return providers::meetingDetailsNotifierProvider(meetingId_); }
  Switch option(bool data::MeetingDetails::*flag, Message text, Message description,
                std::function<bool(const kit::Ref&)> offered = nullptr);
  kit::Task<> change(bool data::MeetingDetails::*flag, bool on);

  QString meetingId_;
  SwitchTable doors_;
  SwitchTable permissions_;
  kit::SerialQueue changes_;
};

}  // namespace ui
