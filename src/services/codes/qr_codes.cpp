#include "services/codes/qr_codes.h"

#define ZX_USE_UTF8  // as newer versions do by themselves
#include <ZXing/BitMatrix.h>
#include <ZXing/MultiFormatWriter.h>
#include <ZXing/ReadBarcode.h>

namespace services {
namespace {

constexpr int quietBorder = 4;

}  // namespace

// Newer versions have other names for two things here.
#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wdeprecated-declarations"
QStringList readQrCodes(const media::VideoFrame& picture) {
  if (picture.isNull()) return {};
  const bool grey = picture.format() == media::VideoFrame::Format::i420;
  const auto& plane = picture.plane(0);
  const ZXing::ImageView view(plane.data, picture.size().width(), picture.size().height(),
                              grey ? ZXing::ImageFormat::Lum : ZXing::ImageFormat::BGRX,
                              plane.stride);
  ZXing::DecodeHints hints;
  hints.setFormats(ZXing::BarcodeFormat::QRCode);
  QStringList texts;
  for (const auto& code : ZXing::ReadBarcodes(view, hints))
    if (const auto text = QString::fromStdString(code.text()); !text.isEmpty()) texts += text;
  return texts;
}
#pragma GCC diagnostic pop

QImage drawQrCode(const QString& text) {
  try {
    const auto dots = ZXing::MultiFormatWriter(ZXing::BarcodeFormat::QRCode)
                          .setEncoding(ZXing::CharacterSet::UTF8)
                          .setMargin(quietBorder)
                          .encode(text.toStdWString(), 0, 0);
    QImage image(dots.width(), dots.height(), QImage::Format_RGB32);
    for (int y = 0; y < dots.height(); ++y)
      for (int x = 0; x < dots.width(); ++x)
        image.setPixel(x, y, dots.get(x, y) ? 0xFF000000 : 0xFFFFFFFF);
    return image;
  } catch (const std::exception&) {
    return {};
  }
}

}  // namespace services
