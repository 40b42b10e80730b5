// The recording of the running meeting, where it goes and what can be done with it.
#pragma once

#include <QtQml/qqmlregistration.h>

#include "providers/recording/record_control.h"
#include "ui/model/page_model.h"

namespace ui {

class RecordingPanelModel : public PageModel {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QString meetingId MEMBER meetingId_ FINAL)
  Q_PROPERTY(bool offered READ isOffered NOTIFY changed FINAL)
  Q_PROPERTY(QString place READ place NOTIFY changed FINAL)
  Q_PROPERTY(QString status READ status NOTIFY changed FINAL)
  Q_PROPERTY(QString action READ action NOTIFY changed FINAL)
  Q_PROPERTY(bool local READ isLocal NOTIFY changed FINAL)
  Q_PROPERTY(bool active READ isActive NOTIFY changed FINAL)
  Q_PROPERTY(bool paused READ isPaused NOTIFY changed FINAL)
  Q_PROPERTY(bool busy READ isBusy NOTIFY changed FINAL)
  Q_PROPERTY(bool enabled READ isEnabled NOTIFY changed FINAL)
  Q_PROPERTY(bool canPause READ canPause NOTIFY changed FINAL)

 public:
  bool isOffered() const { return control().offered; }
  QString place() const;
  QString status() const;
  QString action() const;
  bool isLocal() const;
  bool isActive() const;
  bool isPaused() const;
  bool isBusy() const;
  bool isEnabled() const { return control().enabled && !isBusy(); }
  bool canPause() const { return isLocal() && control().enabled && isActive(); }

  Q_INVOKABLE void record(bool on);
  Q_INVOKABLE void pause(bool paused);

 protected:
  void start() override;

 private:
  providers::RecordControl control() const;
  kit::Task<> recordInCloud(bool on);

  QString meetingId_;
};

}  // namespace ui
