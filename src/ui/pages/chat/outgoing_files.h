// Files on their way into a message.
#pragma once

#include <QList>
#include <QMimeData>
#include <QString>
#include <QUrl>

namespace ui {

struct OutgoingFile {
  QString name;
  QString mimeType;
  QByteArray bytes;
  QString preview;  // the address of a small picture, for images

  bool isImage() const { return mimeType.startsWith(u"image/"); }
};

// By the name's ending.
QString guessMimeType(const QString& fileName);

// What cannot be read is left out.
QList<OutgoingFile> readFiles(const QList<QUrl>& urls);
// Files or a picture; empty for anything else.
QList<OutgoingFile> readClipboard(const QMimeData* content);

}  // namespace ui
