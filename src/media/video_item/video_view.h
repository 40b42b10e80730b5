// VideoView: shows the pictures of a track in Qt Quick.
#pragma once

#include <atomic>
#include <memory>
#include <mutex>

#include <QtQml/qqmlregistration.h>
#include <QQuickItem>

#include "media/media_client.h"

namespace media {

// A track as a value that models hand to QML.
class VideoSource {
  Q_GADGET
  QML_VALUE_TYPE(videoSource)
  Q_PROPERTY(bool isNull READ isNull)

 public:
  VideoSource() = default;
  explicit VideoSource(std::shared_ptr<Track> track) : track_(std::move(track)) {}

  bool isNull() const { return !track_; }
  const std::shared_ptr<Track>& track() const { return track_; }
  bool operator==(const VideoSource&) const = default;

 private:
  std::shared_ptr<Track> track_;
};

class VideoView : public QQuickItem {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(media::VideoSource source READ source WRITE setSource NOTIFY sourceChanged)
  Q_PROPERTY(FillMode fillMode READ fillMode WRITE setFillMode NOTIFY shapeChanged)
  Q_PROPERTY(bool mirrored READ isMirrored WRITE setMirrored NOTIFY shapeChanged)
  Q_PROPERTY(qreal radius READ radius WRITE setRadius NOTIFY shapeChanged)
  // False until the source has shown its first picture.
  Q_PROPERTY(bool hasPicture READ hasPicture NOTIFY pictureSizeChanged)
  Q_PROPERTY(QSize pictureSize READ pictureSize NOTIFY pictureSizeChanged)

 public:
  enum FillMode { Fit, Crop };
  Q_ENUM(FillMode)

  explicit VideoView(QQuickItem* parent = nullptr);
  ~VideoView() override;

  const VideoSource& source() const { return source_; }
  void setSource(const VideoSource& source);
  FillMode fillMode() const { return fillMode_; }
  void setFillMode(FillMode mode);
  bool isMirrored() const { return mirrored_; }
  void setMirrored(bool mirrored);
  qreal radius() const { return radius_; }
  void setRadius(qreal radius);
  bool hasPicture() const { return !pictureSize_.isEmpty(); }
  QSize pictureSize() const { return pictureSize_; }

 Q_SIGNALS:
  void sourceChanged();
  void shapeChanged();
  void pictureSizeChanged();

 protected:
  QSGNode* updatePaintNode(QSGNode* node, UpdatePaintNodeData*) override;
  void geometryChange(const QRectF& newGeometry, const QRectF& oldGeometry) override;

 private:
  // Where the picture goes, and the part of it that is seen, as a person sees it.
  struct Placement {
    QRectF area;
    QRectF part;
  };
  Placement place(QSize picture) const;
  QSGNode* paintOnCard(QSGNode* node, const VideoFrame& frame, bool isNew);
  QSGNode* paintInSoftware(QSGNode* node, const VideoFrame& frame, bool isNew);

  void take(const VideoFrame& frame);
  void noticeFrame();
  void showFrame();
  void reshape();

  VideoSource source_;
  FillMode fillMode_ = Crop;
  bool mirrored_ = false;
  qreal radius_ = 0;
  QSize pictureSize_;

  std::mutex mutex_;
  VideoFrame latest_;
  bool isFresh_ = false;
  std::atomic<bool> isAnnounced_ = false;
  Tap tap_;  // last: ends before what it writes to
};

}  // namespace media
