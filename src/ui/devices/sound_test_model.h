// Trying out the microphone and the loudspeaker that are in use.
#pragma once

#include <QtQml/qqmlregistration.h>

#include <QVariantList>

#include "services/media/mic_test.h"
#include "ui/model/page_model.h"

namespace ui {

class SoundTestModel : public PageModel {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(bool listening READ listening NOTIFY changed FINAL)
  Q_PROPERTY(bool silent READ silent NOTIFY changed FINAL)  // nothing was heard at all
  Q_PROPERTY(QVariantList levels READ levels NOTIFY changed FINAL)
  Q_PROPERTY(bool playing READ playing NOTIFY changed FINAL)

 public:
  bool listening() const { return microphone_.running; }
  bool silent() const { return microphone_.unavailable; }
  QVariantList levels() const;
  bool playing() const { return playing_; }

  Q_INVOKABLE void toggleMicrophone();
  Q_INVOKABLE void playSound();

 protected:
  void start() override;

 private:
  kit::Task<> play();

  services::MicTestState microphone_;
  bool playing_ = false;
};

}  // namespace ui
