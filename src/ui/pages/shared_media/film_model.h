// A video file that somebody uploaded for the meeting.
#pragma once

#include <QUrl>

#include "kit/tasks.h"
#include "shared_player.h"

namespace ui {

class FilmModel : public SharedPlayer {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QUrl source READ source NOTIFY sourceChanged FINAL)
  Q_PROPERTY(bool isReady READ isReady NOTIFY changed FINAL)

 public:
  FilmModel() : SharedPlayer(QStringLiteral("file")) {}

  const QUrl& source() const { return source_; }
  bool isReady() const { return isReady_; }

  // What the player says of itself.
  Q_INVOKABLE void ready();
  // It can be moved: what comes over a network only with its first picture.
  Q_INVOKABLE void findPlace();
  Q_INVOKABLE void report(int state, double positionMs);
  Q_INVOKABLE void breakOff(const QString& error);
  // Whoever drives it has chosen another place.
  Q_INVOKABLE void choosePlace() { moved(); }

 Q_SIGNALS:
  void sourceChanged();
  void playWanted();
  void pauseWanted();
  void seekWanted(double positionMs);

 protected:
  void open() override { fetch(session().sourceId).detach(); }
  void play() override;
  void pause() override { Q_EMIT pauseWanted(); }
  void seek(std::int64_t positionMs) override;
  void applyMuted() override {}

 private:
  kit::Task<> fetch(QString key);
  void show(const QUrl& source);

  QUrl source_;
  bool isReady_ = false;
  std::int64_t openedAtMs_ = 0;  // where the meeting was then
  kit::Generation openings_;
};

}  // namespace ui
