#include "outgoing_files.h"

#include <algorithm>

#include <QBuffer>
#include <QFile>
#include <QFileInfo>
#include <QHash>
#include <QImage>

#include "kit/text.h"
#include "l10n/localization.h"
#include "ui/widgets/modals.h"

using namespace Qt::StringLiterals;

namespace ui {
namespace {

const QHash<QString, QString> mimeTypes{
    {u"jpg"_s, u"image/jpeg"_s},
    {u"jpeg"_s, u"image/jpeg"_s},
    {u"png"_s, u"image/png"_s},
    {u"gif"_s, u"image/gif"_s},
    {u"webp"_s, u"image/webp"_s},
    {u"heic"_s, u"image/heic"_s},
    {u"mp4"_s, u"video/mp4"_s},
    {u"mov"_s, u"video/quicktime"_s},
    {u"mp3"_s, u"audio/mpeg"_s},
    {u"m4a"_s, u"audio/mp4"_s},
    {u"wav"_s, u"audio/wav"_s},
    {u"pdf"_s, u"application/pdf"_s},
    {u"doc"_s, u"application/msword"_s},
    {u"docx"_s, u"application/vnd.openxmlformats-officedocument.wordprocessingml.document"_s},
    {u"xls"_s, u"application/vnd.ms-excel"_s},
    {u"xlsx"_s, u"application/vnd.openxmlformats-officedocument.spreadsheetml.sheet"_s},
    {u"ppt"_s, u"application/vnd.ms-powerpoint"_s},
    {u"pptx"_s, u"application/vnd.openxmlformats-officedocument.presentationml.presentation"_s},
    {u"zip"_s, u"application/zip"_s},
    {u"txt"_s, u"text/plain"_s},
};

OutgoingFile pastedPicture(const QImage& picture) {
  const auto encoded = [](const QImage& image) {
    QByteArray bytes;
    QBuffer buffer(&bytes);
    buffer.open(QIODevice::WriteOnly);
    image.save(&buffer, "PNG");
    return bytes;
  };
  const auto small = picture.scaled(320, 320, Qt::KeepAspectRatio, Qt::SmoothTransformation);
  return {u"image.png"_s,
          u"image/png"_s,
          {},
          encoded(picture),
          u"data:image/png;base64,"_s + QString::fromLatin1(encoded(small).toBase64())};
}

}  // namespace

QString guessMimeType(const QString& fileName) {
  const auto dot = fileName.lastIndexOf(u'.');
  const QString ending = dot < 0 ? QString() : fileName.sliced(dot + 1).toLower();
  return mimeTypes.value(ending, u"application/octet-stream"_s);
}

ReadFiles readFiles(const QList<QUrl>& urls) {
  ReadFiles all;
  for (const auto& url : urls) {
    QFile file(url.toLocalFile());
    const QString name = kit::withoutTurns(url.adjusted(QUrl::StripTrailingSlash).fileName());
    if (url.isLocalFile() && QFileInfo(file).isDir()) {
      all.folders += name;
      continue;
    }
    OutgoingFile next{name, guessMimeType(name), url.toLocalFile(), {}, {}};
    // Devices and pipes have no end.
    if (!url.isLocalFile() || !QFileInfo(file).isFile() || !file.open(QIODevice::ReadOnly)) {
      all.unreadable += name;
      continue;
    }
    if (next.isImage()) next.preview = url.toString();
    all.files += next;
  }
  return all;
}

bool hasFiles(const QMimeData& content) {
  const auto urls = content.urls();
  return !urls.isEmpty() && std::ranges::all_of(urls, &QUrl::isLocalFile);
}

ReadFiles readClipboard(const QMimeData* content) {
  if (!content) return {};
  if (hasFiles(*content)) return readFiles(content->urls());
  // Programs put a picture beside a text that they copy. An address beside it is that of the
  // picture.
  if (content->hasFormat(u"text/plain"_s) || !content->hasImage()) return {};
  const auto picture = qvariant_cast<QImage>(content->imageData());
  return picture.isNull() ? ReadFiles() : ReadFiles{{pastedPicture(picture)}, {}, {}};
}

QFuture<QVariant> askToSend(const QList<OutgoingFile>& files, const QString& to,
                            QVariantMap draft) {
  constexpr qsizetype mostNames = 10;
  QStringList names;
  for (const auto& file : files.first(std::min(mostNames, files.size())))
    names += kit::plainLine(file.name);
  if (files.size() > mostNames) names += u'+' + QString::number(files.size() - mostNames);
  draft.insert({{u"title"_s, l10n::texts().chat_to() + u' ' + kit::plainLine(to, 60)},
                {u"body"_s, names.join(u'\n')},
                {u"picture"_s, files.size() == 1 ? files[0].preview : QString()}});
  return Modals::instance().show(
      QUrl(u"qrc:/qt-project.org/imports/Palvora/Pages/Chat/SendingDialog.qml"_s), draft);
}

}  // namespace ui
