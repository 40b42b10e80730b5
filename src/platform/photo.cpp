#include "platform/photo.h"

#include <QImageReader>

namespace platform {
namespace {

// By the first bytes; empty for anything else.
QByteArray formatOf(const QByteArray& start) {
  constexpr std::pair<const char*, const char*> formats[] = {
      {"\x89PNG", "png"}, {"\xff\xd8\xff", "jpeg"}, {"GIF8", "gif"}, {"BM", "bmp"}};
  for (const auto& [mark, format] : formats)
    if (start.startsWith(mark)) return format;
  return start.startsWith("RIFF") && start.mid(8, 4) == "WEBP" ? "webp" : "";
}

}  // namespace

QImage readPhoto(QIODevice& source, QSize size) {
  const QByteArray format = formatOf(source.peek(12));
  if (format.isEmpty()) return {};
  QImageReader reader(&source, format);
  reader.setAutoDetectImageFormat(false);
  reader.setAutoTransform(true);
  const bool lies = reader.transformation().testFlag(QImageIOHandler::TransformationRotate90);
  const QSize full = reader.size();
  const QSize filling =
      full.scaled(lies ? size.transposed() : size, Qt::KeepAspectRatioByExpanding);
  if (full.width() > filling.width()) reader.setScaledSize(filling);
  return reader.read();
}

}  // namespace platform
