// The settings that are one of several.
#pragma once

#include <QtQml/qqmlregistration.h>

#include <QVariantList>

#include "data/models/user_settings.h"
#include "ui/model/page_model.h"

namespace ui {

class SettingsChoices : public PageModel {
  Q_OBJECT
  QML_ELEMENT
  // Options are {value, text}, and for what the plan leaves out {enabled, reason}.
  Q_PROPERTY(QString language READ language WRITE setLanguage NOTIFY changed FINAL)
  Q_PROPERTY(QVariantList languages READ languages NOTIFY changed FINAL)
  Q_PROPERTY(QString timeZone READ timeZone WRITE setTimeZone NOTIFY changed FINAL)
  Q_PROPERTY(QVariantList timeZones READ timeZones NOTIFY changed FINAL)
  Q_PROPERTY(int duration READ duration WRITE setDuration NOTIFY changed FINAL)
  Q_PROPERTY(QVariantList durations READ durations NOTIFY changed FINAL)
  Q_PROPERTY(QString recordingLocation READ recordingLocation WRITE setRecordingLocation NOTIFY changed FINAL)
  Q_PROPERTY(QVariantList recordingLocations READ recordingLocations NOTIFY changed FINAL)
  Q_PROPERTY(int retention READ retention WRITE setRetention NOTIFY changed FINAL)  // 0: for ever
  Q_PROPERTY(QVariantList retentions READ retentions NOTIFY changed FINAL)
  Q_PROPERTY(QString waitingRoomScope READ waitingRoomScope WRITE setWaitingRoomScope NOTIFY changed FINAL)
  Q_PROPERTY(QVariantList waitingRoomScopes READ waitingRoomScopes NOTIFY changed FINAL)
  Q_PROPERTY(bool waitingRoom READ waitingRoom NOTIFY changed FINAL)
  // What the service keeps is there; before, it cannot be changed.
  Q_PROPERTY(bool loaded READ loaded NOTIFY changed FINAL)
  Q_PROPERTY(QString failure READ failure NOTIFY changed FINAL)

 public:
  QString language() const;
  void setLanguage(const QString& code);
  QVariantList languages() const;

  QString timeZone() const { return settings_.timeZone.value_or(QString()); }
  void setTimeZone(const QString& id);
  QVariantList timeZones() const;

  int duration() const { return int(settings_.defaultMeetingDurationMinutes); }
  void setDuration(int minutes);
  QVariantList durations() const;

  const QString& recordingLocation() const { return settings_.recordingLocation; }
  void setRecordingLocation(const QString& place);
  QVariantList recordingLocations() const;

  int retention() const { return int(settings_.retentionDays.value_or(0)); }
  void setRetention(int days);
  QVariantList retentions() const;

  const QString& waitingRoomScope() const { return settings_.waitingRoomScope; }
  void setWaitingRoomScope(const QString& scope);
  QVariantList waitingRoomScopes() const;
  bool waitingRoom() const;

  bool loaded() const { return loaded_; }
  const QString& failure() const { return failure_; }
  Q_INVOKABLE void reload();

 Q_SIGNALS:
  void languageSpoken();

 protected:
  void start() override;
  // They may have been changed on another device.
  void lookAgain() override { reload(); }
  void languageChanged() override;

 private:
  // Says so when the service refuses it; then the setting is as it was.
  void save(kit::Task<> change);

  data::UserSettings settings_;
  bool loaded_ = false;
  QString failure_;
};

}  // namespace ui
