// Files on their way into a message.
#pragma once

#include <QFuture>
#include <QMimeData>
#include <QUrl>

#include "providers/chat/attachment_upload.h"

namespace ui {

using providers::OutgoingFile;

struct ReadFiles {
  QList<OutgoingFile> files;
  // The names of what cannot be sent.
  QStringList folders, unreadable;

  bool isEmpty() const { return files.isEmpty() && folders.isEmpty() && unreadable.isEmpty(); }
};

// By the name's ending.
QString guessMimeType(const QString& fileName);

ReadFiles readFiles(const QList<QUrl>& urls);
bool hasFiles(const QMimeData& content);
// Files or a picture; empty for anything else.
ReadFiles readClipboard(const QMimeData* content);

// Shows them and whom they would go to, with the draft that goes along: {meetingId, conversation}.
// True when they shall.
QFuture<QVariant> askToSend(const QList<OutgoingFile>& files, const QString& to, QVariantMap draft);

}  // namespace ui
