// The board as it is shown: the picture of the finished marks, and over it what is being drawn.
//
// The picture is painted on other threads. Until it has a new mark, the mark is drawn like one in
// progress. All is kept in tiles, so that a moving pen changes little.
#pragma once

#include <QObject>

#include "whiteboard/picture.h"

namespace ui {

class InkFront : public QObject {
  Q_OBJECT

 public:
  ~InkFront() override;

  // The finished marks, and where they are shown.
  void setBoard(const whiteboard::Marks& marks, const whiteboard::Scene& scene);
  // What is being drawn, the lowest first.
  void setLive(const QList<whiteboard::WbOp>& ops);

  // The scene of the tiles. It follows the one that is wanted within moments.
  const whiteboard::Scene& scene() const { return scene_; }
  struct Tile {
    QRect pixels;
    bool isOld = true;  // its picture has changed since it was taken
  };
  const QList<Tile>& tiles() const { return tiles_; }
  QImage take(qsizetype tile);
  void forgetTaken();

 Q_SIGNALS:
  void changed();

 private:
  struct Result {
    QImage image;
    QRegion region;
    whiteboard::Marks marks;
    whiteboard::Scene scene;
  };
  static Result paint(std::shared_ptr<whiteboard::Picture> picture, whiteboard::Marks marks,
                      whiteboard::Scene scene);

  void startPainting();
  void arrived(const Result& result);
  void layTiles();
  void findMissing();
  void touch(const QRegion& region);
  QRect areaOf(const whiteboard::WbOp& op, qsizetype fromPoint = 0) const;

  std::shared_ptr<whiteboard::Picture> picture_ = std::make_shared<whiteboard::Picture>();
  bool isPainting_ = false;
  whiteboard::Marks wantedMarks_;
  whiteboard::Scene wantedScene_;

  QImage image_;
  whiteboard::Marks marks_;    // in the image
  whiteboard::Scene scene_;    // of the image
  whiteboard::Marks missing_;  // finished, and not in the image yet
  QList<whiteboard::WbOp> live_;
  QList<Tile> tiles_;
};

}  // namespace ui
