// What the stage of the open meeting shows, and where everything stands. Its cost follows what is
// shown: whoever is out of sight has no tile and sends no picture.
#pragma once

#include <QTimer>

#include "focus_stage.h"
#include "gallery_pages.h"
#include "shared_screen.h"
#include "stage_tile.h"
#include "ui/model/page_model.h"

namespace ui {

class StageModel : public PageModel {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QString meetingId MEMBER meetingId_ NOTIFY changed FINAL)
  Q_PROPERTY(QSizeF size MEMBER size_ WRITE setSize FINAL)
  Q_PROPERTY(qreal pixelRatio MEMBER pixelRatio_ FINAL)
  // A stage that nobody sees has no tiles.
  Q_PROPERTY(bool shown MEMBER shown_ WRITE setShown FINAL)
  // Something fills the screen before it: nobody's camera is seen.
  Q_PROPERTY(bool covered MEMBER covered_ WRITE setCovered FINAL)
  Q_PROPERTY(bool mirrored MEMBER mirrored_ WRITE setMirrored FINAL)
  Q_PROPERTY(qreal toolsThickness MEMBER toolsThickness_ WRITE setToolsThickness FINAL)
  // The sid of somebody whose menu is open: no speaker takes his place.
  Q_PROPERTY(QString held MEMBER held_ FINAL)

  Q_PROPERTY(ui::StageModel::Kind kind READ kind NOTIFY changed FINAL)
  Q_PROPERTY(bool wide READ isWide NOTIFY changed FINAL)
  Q_PROPERTY(bool isColumn READ isColumn NOTIFY changed FINAL)
  // Of the whiteboard or the shared video, for its banner.
  Q_PROPERTY(QString title READ title NOTIFY changed FINAL)
  Q_PROPERTY(bool mayEnd READ mayEnd NOTIFY changed FINAL)
  Q_PROPERTY(bool ending READ isEnding NOTIFY changed FINAL)
  Q_PROPERTY(QAbstractListModel* tiles READ tiles CONSTANT FINAL)
  Q_PROPERTY(int people READ people NOTIFY changed FINAL)  // who may be seen
  Q_PROPERTY(bool gliding READ isGliding NOTIFY glidingChanged FINAL)
  Q_PROPERTY(bool localIsMirrored READ localIsMirrored NOTIFY changed FINAL)

  Q_PROPERTY(int page READ page NOTIFY changed FINAL)
  Q_PROPERTY(int pages READ pages NOTIFY changed FINAL)
  Q_PROPERTY(qreal arrowsAt READ arrowsAt NOTIFY changed FINAL)  // the height of their middle

  Q_PROPERTY(QRectF banner READ banner NOTIFY changed FINAL)
  Q_PROPERTY(QRectF tools READ tools NOTIFY changed FINAL)
  Q_PROPERTY(QRectF main READ main NOTIFY changed FINAL)
  Q_PROPERTY(QRectF toggle READ toggle NOTIFY changed FINAL)
  Q_PROPERTY(QRectF strip READ strip NOTIFY changed FINAL)
  Q_PROPERTY(bool stripIsRow READ stripIsRow NOTIFY changed FINAL)
  Q_PROPERTY(qreal stripReach READ stripReach NOTIFY changed FINAL)
  Q_PROPERTY(bool stripCollapsed READ stripIsCollapsed NOTIFY changed FINAL)

  Q_PROPERTY(ui::SharedScreen sharedScreen READ sharedScreen NOTIFY changed FINAL)
  // Who speaks meanwhile; empty when it is the sharer.
  Q_PROPERTY(QString speakerName READ speakerName NOTIFY changed FINAL)
  // The user's own connection is too slow for a screen.
  Q_PROPERTY(bool isStarved READ isStarved NOTIFY changed FINAL)
  Q_PROPERTY(bool scaleToFit READ scaleToFit NOTIFY changed FINAL)

 public:
  enum Kind {
    Gallery = static_cast<int>(room_layout::StageKind::gallery),
    Speaker = static_cast<int>(room_layout::StageKind::speaker),
    SharedMedia = static_cast<int>(room_layout::StageKind::sharedMedia),
    Presentation = static_cast<int>(room_layout::StageKind::presentation),
    Whiteboard = static_cast<int>(room_layout::StageKind::whiteboard),
  };
  Q_ENUM(Kind)

  StageModel();

  void setSize(QSizeF size);
  void setShown(bool shown);
  void setCovered(bool covered);
  void setMirrored(bool mirrored);
  void setToolsThickness(qreal thickness);

  Kind kind() const { return kind_; }
  bool isWide() const { return wide_; }
  bool isColumn() const { return room_layout::StageShape{size_, wide_}.isColumn(); }
  const QString& title() const { return subject().title; }
  bool mayEnd() const { return subject().mayEnd; }
  bool isEnding() const { return subject().isEnding; }
  QAbstractListModel* tiles() { return &tiles_; }
  int people() const { return people_; }
  bool isGliding() const { return gliding_; }
  bool localIsMirrored() const { return localIsMirrored_; }
  int page() const { return plan_.page; }
  int pages() const { return plan_.pages; }
  qreal arrowsAt() const { return plan_.arrowsAt; }
  QRectF banner() const { return turned(plan_.frame.banner); }
  QRectF tools() const { return turned(plan_.frame.tools); }
  QRectF main() const { return turned(plan_.frame.main); }
  QRectF toggle() const { return turned(plan_.frame.toggle); }
  QRectF strip() const { return turned(plan_.frame.strip.area()); }
  bool stripIsRow() const { return plan_.frame.strip.axis() == Qt::Horizontal; }
  qreal stripReach() const { return plan_.frame.strip.reach(); }
  bool stripIsCollapsed() const { return focus_.isCollapsed(); }
  const SharedScreen& sharedScreen() const { return sharedScreen_; }
  const QString& speakerName() const { return speakerName_; }
  bool isStarved() const { return isStarved_; }
  bool scaleToFit() const { return scaleToFit_; }

  Q_INVOKABLE void turnPage(int by);
  // A page that is drawn aside shows its neighbour: -1 the one before, 1 the next, 0 none.
  Q_INVOKABLE void peekAtPage(int side);
  Q_INVOKABLE void toggleStrip();
  Q_INVOKABLE void scrollStrip(qreal offset);

  // Closes for everybody what the stage is about.
  Q_INVOKABLE void end(int kind);

  Q_INVOKABLE void toggleFit(const QString& identity);
  Q_INVOKABLE void unpin(const QString& identity);

 Q_SIGNALS:
  // The user likes to see shared screens without anything around them.
  void fullscreenWanted();
  // Something is asked for that a full screen would hide.
  void panelWanted();
  void glidingChanged();

 protected:
  void start() override;

 private:
  enum class Movement { glide, jump };

  // What the meeting does together: the whiteboard, or a video.
  struct Subject {
    bool isOpen = false;
    bool mayEnd = false;
    bool isEnding = false;
    bool isAbandoned = false;  // nobody here can end it: a shared screen goes before it
    QString title;
    bool operator==(const Subject&) const = default;
  };
  const Subject& subject() const { return kind_ == SharedMedia ? video_ : board_; }
  void show(Subject& subject, Subject next);
  void describeVideo();

  // Many things change at once in a meeting: the stage is arranged once for all of them, and with
  // the next pictures, as each redraw costs all of it.
  void arrangeSoon();
  void arrange(Movement movement);
  StagePlan makePlan(const room_layout::People& all, const QList<int>& visible);
  void showTiles(const room_layout::People& all, const QList<int>& visible, Movement movement);
  void describeScreen(const room_layout::People& all, const QList<int>& visible,
                      const media::Participant* sharer);
  void openFullscreen();
  void report(const room_layout::People& all, const QList<int>& visible);
  QRectF turned(const QRectF& area) const;

  QString meetingId_;
  QSizeF size_;
  qreal pixelRatio_ = 1;
  bool shown_ = true;
  bool covered_ = false;
  bool mirrored_ = false;
  qreal toolsThickness_ = 0;
  QString held_;

  bool waits_ = false;  // to be arranged
  QTimer turnEnd_;
  kit::Timer speakerTimer_;

  bool started_ = false;
  Kind kind_ = Gallery;
  bool wide_ = true;
  bool gliding_ = false;
  bool localIsMirrored_ = true;
  bool scaleToFit_ = true;
  bool isStarved_ = false;
  int people_ = 0;
  GalleryPages gallery_;
  FocusStage focus_;
  StagePlan plan_;
  Subject board_;
  Subject video_;
  SharedScreen sharedScreen_;
  QString speakerName_;
  QString sharer_;  // whose screen the stage is about; empty: it is about something else
  StageTiles tiles_;
  QMap<QString, QSize> inSight_;  // sizes in pixels by sid, as reported
};

}  // namespace ui
