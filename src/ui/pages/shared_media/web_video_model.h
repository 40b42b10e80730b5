// A video of the public video site, played by the service's player page in a browser view. When
// the page cannot play it, what is left is to open it in the user's own browser.
#pragma once

#include <QUrl>

#include "config/video_site.h"
#include "shared_player.h"

namespace ui {

class WebVideoModel : public SharedPlayer {
  Q_OBJECT
  QML_ELEMENT
  // Whether browser views work here. Where they do not, making one would end the program.
  Q_PROPERTY(bool canShowPages READ canShowPages CONSTANT FINAL)
  Q_PROPERTY(QUrl page READ page NOTIFY pageChanged FINAL)
  Q_PROPERTY(bool isSilent READ isSilent NOTIFY heardChanged FINAL)
  // For the card that stands in for a player that failed.
  Q_PROPERTY(QString reason READ reason NOTIFY changed FINAL)
  Q_PROPERTY(QString diagnostic READ diagnostic NOTIFY changed FINAL)
  Q_PROPERTY(bool isGone READ isGone NOTIFY changed FINAL)  // no browser has it either

 public:
  WebVideoModel() : SharedPlayer(QStringLiteral("youtube")) {}

  static bool canShowPages();

  const QUrl& page() const { return page_; }
  bool isSilent() const { return !bridgeHeard_; }
  QString reason() const;
  QString diagnostic() const;
  bool isGone() const { return errorCode_ == 100; }

  Q_INVOKABLE void receive(const QString& event);
  // The page did not arrive: the service may be back in a moment.
  Q_INVOKABLE void loadAgain();
  // The page is gone, or never was.
  Q_INVOKABLE void giveUp();
  Q_INVOKABLE bool mayLoad(const QUrl& address, bool isWholePage) const;
  Q_INVOKABLE void openOutside(const QUrl& address) const;

 Q_SIGNALS:
  // On the page itself.
  void fullscreenPressed();
  void pageChanged();
  void heardChanged();
  void scriptWanted(const QString& script);

 protected:
  void open() override;
  void play() override { command(u"playVideo"); }
  void pause() override { command(u"pauseVideo"); }
  void seek(std::int64_t positionMs) override;
  void applyMuted() override { command(muted() ? u"mute" : u"unMute"); }
  void sessionChanged() override;

 private:
  void command(QStringView name, const kit::Json& arguments = kit::Json::array());
  void armWatchdog();
  void judge();
  bool isOfVideoSite(const QUrl& address) const;

  config::VideoSite site_;
  QUrl page_;
  kit::Timer watchdog_, loading_;
  bool isWatched_ = false;
  bool bridgeHeard_ = false;
  bool hadSecondChance_ = false;
  bool loadedMuted_ = false;
  std::optional<std::int64_t> errorCode_;
};

// "no player response", or what the player last said.
QString ytPlaybackDiagnostic(bool bridgeHeard, int playerState, double seconds);

}  // namespace ui
