#include "services/media/own_background.h"

#include <QBuffer>
#include <QCryptographicHash>
#include <QDir>
#include <QFileInfo>
#include <QImageReader>
#include <QPainter>
#include <QtConcurrent>

#include "platform/folders.h"
#include "platform/replace_file.h"

using namespace Qt::StringLiterals;

namespace services {
namespace {

using Effect = data::BackgroundEffect;

constexpr QSize largest(1920, 1080);
constexpr QSize largestPreview(480, 270);

QDir folder() { return QDir(platform::configFolder() + u"/backgrounds"_s); }

// As large as a camera picture can use, without what a JPEG cannot hold.
QImage readPicture(const QString& path) {
  QImageReader reader(path);
  reader.setDecideFormatFromContent(true);
  reader.setAutoTransform(true);
  const QSize full = reader.size();
  const QSize filling = full.scaled(largest, Qt::KeepAspectRatioByExpanding);
  // Drawings have no size of their own; large photos are read smaller, which spares memory.
  const bool isDrawing = reader.format().startsWith("svg");
  // One that calls itself a photo has something to hide.
  const QString ending = QFileInfo(path).suffix().toLower();
  if (isDrawing && !ending.isEmpty() && !ending.startsWith(u"svg")) return {};
  if (isDrawing || full.width() > filling.width()) reader.setScaledSize(filling);
  const QImage picture = reader.read();
  if (!picture.hasAlphaChannel()) return picture;
  QImage solid(picture.size(), QImage::Format_RGB32);
  solid.fill(Qt::white);
  QPainter(&solid).drawImage(0, 0, picture);
  return solid;
}

QByteArray toJpeg(const QImage& picture) {
  QByteArray bytes;
  QBuffer buffer(&bytes);
  picture.save(&buffer, "JPG", 90);
  return bytes;
}

std::optional<Effect> keep(const QString& path) {
  const QImage picture = readPicture(path);
  if (picture.isNull()) return std::nullopt;
  const QByteArray bytes = toJpeg(picture);
  const auto name = QCryptographicHash::hash(bytes, QCryptographicHash::Sha1).toHex();
  const QString copyPath = folder().filePath(QString::fromLatin1(name) + u".jpg"_s);
  if (!platform::replaceFile(copyPath, bytes).isEmpty()) return std::nullopt;
  const QString title = QFileInfo(path).fileName();
  // The settings keep the preview, so it is small.
  const QImage preview =
      picture.scaled(largestPreview, Qt::KeepAspectRatio, Qt::SmoothTransformation);
  return Effect{.type = data::BackgroundEffectType::customImage,
                .displayName = title.trimmed().isEmpty() ? u"Custom image"_s : title,
                .filePath = copyPath,
                .previewBytes = toJpeg(preview)};
}

}  // namespace

QFuture<std::optional<Effect>> keepOwnBackground(const QString& path) {
  return QtConcurrent::run(keep, path);
}

void forgetBackgrounds(const std::function<bool(const QString& fileName)>& isUsed) {
  const auto copies = folder().entryInfoList(QDir::Files);
  for (const auto& copy : copies)
    if (!isUsed(copy.fileName())) QFile::remove(copy.filePath());
}

}  // namespace services
