#include "media/video_item/video_view.h"

#include <QQuickWindow>
#include <QSGImageNode>
#include <QSGRendererInterface>

#include "media/video_item/picture_node.h"
#include "media/video_item/picture_pace.h"

namespace media {

namespace {

// The seen part of a turned picture, in the frame's own directions.
QRectF unturned(const QRectF& part, int rotation) {
  switch (rotation) {
    case 90:
      return {part.y(), 1 - part.right(), part.height(), part.width()};
    case 180:
      return {1 - part.right(), 1 - part.bottom(), part.width(), part.height()};
    case 270:
      return {1 - part.bottom(), part.x(), part.height(), part.width()};
    default:
      return part;
  }
}

}  // namespace

VideoView::VideoView(QQuickItem* parent) : QQuickItem(parent) {
  setFlag(ItemHasContents);
  connect(&PicturePace::instance(), &PicturePace::redraws, this, &VideoView::showFrame);
}

VideoView::~VideoView() { tap_.end(); }

void VideoView::setSource(const VideoSource& source) {
  if (source == source_) return;
  tap_.end();
  source_ = source;
  {
    const std::lock_guard lock(mutex_);
    latest_ = {};
    isFresh_ = true;
  }
  pictureSize_ = {};
  if (source.track())
    tap_ = source.track()->pictures().listen([this](const VideoFrame& frame) { take(frame); });
  update();
  Q_EMIT sourceChanged();
  Q_EMIT pictureSizeChanged();
}

// On a media thread: pictures that come faster than the screen draws replace each other.
void VideoView::take(const VideoFrame& frame) {
  {
    const std::lock_guard lock(mutex_);
    latest_ = frame;
    isFresh_ = true;
  }
  if (!isAnnounced_.exchange(true))
    QMetaObject::invokeMethod(
        this, [this] { noticeFrame(); }, Qt::QueuedConnection);
}

void VideoView::noticeFrame() {
  isAnnounced_ = false;
  QSize size;
  {
    const std::lock_guard lock(mutex_);
    size = latest_.shownSize();
  }
  if (isVisible()) PicturePace::instance().askForPicture();
  if (size == pictureSize_) return;
  pictureSize_ = size;
  Q_EMIT pictureSizeChanged();
}

void VideoView::showFrame() {
  const std::lock_guard lock(mutex_);
  if (isFresh_ && isVisible()) update();
}

void VideoView::reshape() {
  update();
  Q_EMIT shapeChanged();
}

void VideoView::setFillMode(FillMode mode) {
  if (std::exchange(fillMode_, mode) != mode) reshape();
}

void VideoView::setMirrored(bool mirrored) {
  if (std::exchange(mirrored_, mirrored) != mirrored) reshape();
}

void VideoView::setRadius(qreal radius) {
  if (std::exchange(radius_, radius) != radius) reshape();
}

void VideoView::geometryChange(const QRectF& newGeometry, const QRectF& oldGeometry) {
  QQuickItem::geometryChange(newGeometry, oldGeometry);
  update();
}

VideoView::Placement VideoView::place(QSize picture) const {
  const QRectF item = boundingRect();
  const QRectF whole(0, 0, 1, 1);
  if (fillMode_ == Fit) {
    QRectF area(QPointF(), QSizeF(picture).scaled(item.size(), Qt::KeepAspectRatio));
    area.moveCenter(item.center());
    return {area, whole};
  }
  const QSizeF seen = item.size().scaled(QSizeF(picture), Qt::KeepAspectRatio);
  QRectF part(0, 0, seen.width() / picture.width(), seen.height() / picture.height());
  part.moveCenter(whole.center());
  return {item, part};
}

QSGNode* VideoView::updatePaintNode(QSGNode* node, UpdatePaintNodeData*) {
  VideoFrame frame;
  bool isNew = false;
  {
    const std::lock_guard lock(mutex_);
    frame = latest_;
    isNew = std::exchange(isFresh_, false);
  }
  if (frame.isNull() || boundingRect().isEmpty()) {
    delete node;
    return nullptr;
  }
  const bool isSoftware =
      window()->rendererInterface()->graphicsApi() == QSGRendererInterface::Software;
  return isSoftware ? paintInSoftware(node, frame, isNew) : paintOnCard(node, frame, isNew);
}

QSGNode* VideoView::paintOnCard(QSGNode* node, const VideoFrame& frame, bool isNew) {
  auto* const picture = node ? static_cast<PictureNode*>(node) : new PictureNode;
  if (isNew || !node) picture->setFrame(frame);
  const auto [area, part] = place(frame.shownSize());
  picture->setShape({area, unturned(part, frame.rotation()), frame.rotation(), mirrored_, radius_});
  return picture;
}

QSGNode* VideoView::paintInSoftware(QSGNode* node, const VideoFrame& frame, bool isNew) {
  auto* const picture = node ? static_cast<QSGImageNode*>(node) : window()->createImageNode();
  if (isNew || !node) {
    QImage image = frame.toImage();
    if (frame.rotation()) image = image.transformed(QTransform().rotate(frame.rotation()));
    picture->setOwnsTexture(true);
    picture->setTexture(window()->createTextureFromImage(image, QQuickWindow::TextureIsOpaque));
    picture->setFiltering(QSGTexture::Linear);
  }
  const auto [area, part] = place(frame.shownSize());
  const QSizeF size = frame.shownSize();
  picture->setRect(area);
  picture->setSourceRect(part.x() * size.width(), part.y() * size.height(),
                         part.width() * size.width(), part.height() * size.height());
  picture->setTextureCoordinatesTransform(mirrored_ ? QSGImageNode::MirrorHorizontally
                                                    : QSGImageNode::NoTransform);
  return picture;
}

}  // namespace media
