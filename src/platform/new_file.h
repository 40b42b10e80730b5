// A file on its way into the downloads folder. It bears its name once it is whole: before that it
// ends in ".part", and it is removed when it is given up.
#pragma once

#include <QFile>

namespace platform {

class NewFile {
 public:
  // The name may come from others. All throw std::runtime_error when the disk refuses.
  explicit NewFile(const QString& suggestedName);
  ~NewFile();
  NewFile(const NewFile&) = delete;
  NewFile& operator=(const NewFile&) = delete;

  void write(const QByteArray& bytes);
  // Gives the file's path, under a name that was free.
  QString finish();

 private:
  QString name_;
  QFile file_;
};

}  // namespace platform
