// What a call sends, piece by piece: files are read from the disk on their way. It can be read
// once. A body that could be rewound would be sent again when the connection ends before the
// answer, although the service may have acted on it.
#pragma once

#include <QFile>
#include <QIODevice>

#include "core/network/http.h"

namespace core {

class UploadBody final : public QIODevice {
 public:
  // The boundary is for forms. Throws when a file cannot be read.
  UploadBody(const Body& body, const QByteArray& boundary);

  bool isSequential() const override { return true; }
  bool atEnd() const override { return left_ == 0; }
  qint64 bytesAvailable() const override { return left_; }

 protected:
  qint64 readData(char* to, qint64 most) override;
  qint64 writeData(const char*, qint64) override { return -1; }

 private:
  // Either bytes or a file.
  struct Piece {
    QByteArray bytes;
    QString path;
    qint64 size = 0;
  };
  void add(const QByteArray& bytes);
  void addForm(const FormData& form, const QByteArray& boundary);
  qint64 readFile(const Piece& piece, char* to, qint64 most);

  QList<Piece> pieces_;
  qint64 at_ = 0;  // in the first one
  qint64 left_ = 0;
  QFile file_;
};

}  // namespace core
