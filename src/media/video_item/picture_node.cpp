#include "media/video_item/picture_node.h"

#include <algorithm>
#include <array>
#include <cstring>

#include <private/qrhi_p.h>
#include <QSGMaterial>
#include <QSGMaterialShader>
#include <QSGTexture>

namespace media {

namespace {

// One plane of a frame. The frame stays alive until the next one has taken its place, so that its
// samples are read where they are.
class PlaneTexture final : public QSGTexture {
 public:
  PlaneTexture() {
    setFiltering(Linear);
    setHorizontalWrapMode(ClampToEdge);
    setVerticalWrapMode(ClampToEdge);
  }

  void setPlane(const VideoFrame& frame, int index) {
    frame_ = frame;
    index_ = index;
    waits_ = true;
  }

  qint64 comparisonKey() const override { return reinterpret_cast<qint64>(this); }
  QRhiTexture* rhiTexture() const override { return texture_.get(); }
  QSize textureSize() const override { return texture_ ? texture_->pixelSize() : QSize(); }
  bool hasAlphaChannel() const override { return false; }
  bool hasMipmaps() const override { return false; }

  void commitTextureOperations(QRhi* rhi, QRhiResourceUpdateBatch* updates) override {
    if (!waits_) return;
    waits_ = false;
    const bool packed = frame_.format() == VideoFrame::Format::bgra;
    // Old cards have no textures of red alone, whatever the toolkit says of them.
    const auto format = packed ? QRhiTexture::RGBA8 : QRhiTexture::RED_OR_ALPHA8;
    const QSize size = frame_.planeSize(index_);
    if (!texture_ || texture_->pixelSize() != size || texture_->format() != format) {
      texture_.reset(rhi->newTexture(format, size));
      if (!texture_->create()) return texture_.reset();
    }
    const VideoFrame::Plane& plane = frame_.plane(index_);
    const int rowBytes = size.width() * (packed ? 4 : 1);
    // The last row may end before its stride does.
    const auto bytes = QByteArray::fromRawData(reinterpret_cast<const char*>(plane.data),
                                               plane.stride * (size.height() - 1) + rowBytes);
    QRhiTextureSubresourceUploadDescription upload(bytes);
    upload.setDataStride(plane.stride);
    updates->uploadTexture(texture_.get(), QRhiTextureUploadDescription({0, 0, upload}));
  }

 private:
  VideoFrame frame_;
  int index_ = 0;
  bool waits_ = false;
  std::unique_ptr<QRhiTexture> texture_;
};

class PictureMaterial final : public QSGMaterial {
 public:
  // The shader cuts the corners in the coordinates of the item, so they must arrive unmoved.
  PictureMaterial() { setFlag(Blending | RequiresFullMatrix); }

  std::array<PlaneTexture, 3> planes;
  QRectF area;
  float radius = 0;
  bool isPacked = false;

  QSGMaterialType* type() const override {
    static QSGMaterialType type;
    return &type;
  }
  int compare(const QSGMaterial* other) const override {
    return this < other ? -1 : this > other ? 1 : 0;
  }
  QSGMaterialShader* createShader(QSGRendererInterface::RenderMode) const override;
};

// The parameters as the shaders lay them out.
struct Parameters {
  float matrix[16];
  float area[4];
  float opacity;
  float radius;
  float isPacked;
  float isInAlpha;
};

class PictureShader final : public QSGMaterialShader {
 public:
  PictureShader() {
    setShaderFileName(VertexStage, QStringLiteral(":/palvora/media/shaders/picture.vert.qsb"));
    setShaderFileName(FragmentStage, QStringLiteral(":/palvora/media/shaders/picture.frag.qsb"));
  }

  bool updateUniformData(RenderState& state, QSGMaterial* newMaterial, QSGMaterial*) override {
    const auto& material = *static_cast<PictureMaterial*>(newMaterial);
    Parameters parameters{{},
                          {float(material.area.x()), float(material.area.y()),
                           float(material.area.width()), float(material.area.height())},
                          state.opacity(),
                          material.radius,
                          material.isPacked ? 1.0f : 0.0f,
                          state.rhi()->isFeatureSupported(QRhi::RedOrAlpha8IsRed) ? 0.0f : 1.0f};
    const QMatrix4x4 matrix = state.combinedMatrix();
    std::copy_n(matrix.constData(), 16, parameters.matrix);
    std::memcpy(state.uniformData()->data(), &parameters, sizeof(parameters));
    return true;
  }

  void updateSampledImage(RenderState& state, int binding, QSGTexture** texture,
                          QSGMaterial* newMaterial, QSGMaterial*) override {
    auto& material = *static_cast<PictureMaterial*>(newMaterial);
    PlaneTexture& plane = material.planes[material.isPacked ? 0 : binding - 1];
    plane.commitTextureOperations(state.rhi(), state.resourceUpdateBatch());
    *texture = &plane;
  }
};

QSGMaterialShader* PictureMaterial::createShader(QSGRendererInterface::RenderMode) const {
  return new PictureShader;
}

}  // namespace

PictureNode::PictureNode() : geometry_(QSGGeometry::defaultAttributes_TexturedPoint2D(), 4) {
  geometry_.setDrawingMode(QSGGeometry::DrawTriangleStrip);
  setGeometry(&geometry_);
  setMaterial(new PictureMaterial);
  setFlag(OwnsMaterial);
}

void PictureNode::setFrame(const VideoFrame& frame) {
  auto& material = *static_cast<PictureMaterial*>(this->material());
  material.isPacked = frame.format() == VideoFrame::Format::bgra;
  const int planes = material.isPacked ? 1 : 3;
  for (int i = 0; i < planes; ++i) material.planes[i].setPlane(frame, i);
  markDirty(DirtyMaterial);
}

// A changed geometry makes the renderer sort everything anew that lies over the picture.
void PictureNode::setShape(const Shape& shape) {
  if (shape == shape_) return;
  shape_ = shape;
  const auto& [area, part, rotation, isMirrored, radius] = shape;
  // Clockwise from the top left; a turned picture begins at another corner of its frame.
  std::array screen{area.topLeft(), area.topRight(), area.bottomRight(), area.bottomLeft()};
  std::array texture{part.topLeft(), part.topRight(), part.bottomRight(), part.bottomLeft()};
  std::rotate(texture.begin(), texture.begin() + (4 - rotation / 90) % 4, texture.end());
  if (isMirrored) {
    std::swap(texture[0], texture[1]);
    std::swap(texture[2], texture[3]);
  }
  auto* const vertices = geometry_.vertexDataAsTexturedPoint2D();
  for (int i = 0; const int corner : {0, 1, 3, 2})
    vertices[i++].set(float(screen[corner].x()), float(screen[corner].y()),
                      float(texture[corner].x()), float(texture[corner].y()));
  auto& material = *static_cast<PictureMaterial*>(this->material());
  material.area = area;
  material.radius = static_cast<float>(radius);
  markDirty(DirtyGeometry | DirtyMaterial);
}

}  // namespace media
