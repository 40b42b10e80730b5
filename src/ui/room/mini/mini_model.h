// The open meeting in the small window.
#pragma once

#include "mini_people.h"
#include "providers/room_session/waiting_list.h"
#include "ui/model/page_model.h"
#include "ui/room/stage/stage_tile.h"

namespace ui {

class MiniModel : public PageModel {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QSizeF size MEMBER size_ WRITE setSize FINAL)  // of the place for the tiles
  Q_PROPERTY(qreal pixelRatio MEMBER pixelRatio_ FINAL)

  Q_PROPERTY(QString appName READ appName CONSTANT FINAL)
  Q_PROPERTY(QAbstractListModel* tiles READ tiles CONSTANT FINAL)
  Q_PROPERTY(bool localIsMirrored READ localIsMirrored NOTIFY changed FINAL)
  // Who wants to be let in; empty while nobody waits. Of several it is the one who came last, and
  // the next one when he is in.
  Q_PROPERTY(QString waiting READ waiting NOTIFY waitingChanged FINAL)
  // His key.
  Q_PROPERTY(QString newcomer READ newcomer NOTIFY waitingChanged FINAL)
  Q_PROPERTY(bool sharing READ isSharing NOTIFY changed FINAL)
  Q_PROPERTY(bool reconnecting READ isReconnecting NOTIFY changed FINAL)

 public:
  MiniModel();

  void setSize(QSizeF size);

  QString appName() const;
  QAbstractListModel* tiles() { return &tiles_; }
  bool localIsMirrored() const;
  QString waiting() const;
  QString newcomer() const;
  bool isSharing() const;
  bool isReconnecting() const;

  Q_INVOKABLE void admit(const QString& key);
  Q_INVOKABLE void stopSharing();
  Q_INVOKABLE void toggleFit(const QString& identity);

 Q_SIGNALS:
  // Apart from the rest: the banner's height changes the place of the tiles.
  void waitingChanged();

 protected:
  void start() override;
  void languageChanged() override {
    Q_EMIT changed();
    Q_EMIT waitingChanged();
  }

 private:
  void arrange();
  std::optional<providers::WaitingParticipant> whoWaits() const;

  QSizeF size_;
  qreal pixelRatio_ = 1;
  bool started_ = false;
  MiniPeople people_;
  StageTiles tiles_;
  QMap<QString, QSize> inSight_;  // as reported
};

}  // namespace ui
