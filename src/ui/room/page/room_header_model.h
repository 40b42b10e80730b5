// Where the meeting stands, for the lines above the stage.
#pragma once

#include <QtQml/qqmlregistration.h>
#include "ui/model/page_model.h"

namespace ui {

class RoomHeaderModel : public PageModel {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QString speaker MEMBER speaker_ NOTIFY changed FINAL)  // empty while nobody speaks
  Q_PROPERTY(QString networkIcon READ networkIcon NOTIFY changed FINAL)
  Q_PROPERTY(QString networkText READ networkText NOTIFY changed FINAL)
  // What is wrong with it, for those who do not look there.
  Q_PROPERTY(QString networkNews READ networkNews NOTIFY changed FINAL)
  Q_PROPERTY(bool speakerMuted MEMBER speakerMuted_ NOTIFY changed FINAL)
  Q_PROPERTY(bool recording MEMBER recording_ NOTIFY changed FINAL)
  Q_PROPERTY(QString recordingIcon READ recordingIcon NOTIFY changed FINAL)
  Q_PROPERTY(QString recordingText READ recordingText NOTIFY changed FINAL)
  Q_PROPERTY(bool offline MEMBER offline_ NOTIFY changed FINAL)

 public:
  QString networkIcon() const;
  QString networkText() const;
  QString networkNews() const;
  QString recordingIcon() const;
  QString recordingText() const;

 protected:
  void start() override;

 private:
  enum class Network { unknown, lost, poor, good, excellent, reconnecting };

  template <typename T>
  void show(T RoomHeaderModel::*what, T value) {
    if (this->*what == value) return;
    this->*what = std::move(value);
    changeWithPictures();
  }
  void changeWithPictures();

  QString speaker_;
  Network network_ = Network::unknown;
  bool speakerMuted_ = false;
  bool recording_ = false;
  bool recordingPaused_ = false;
  bool offline_ = false;
  bool waits_ = false;  // to be shown
};

}  // namespace ui
