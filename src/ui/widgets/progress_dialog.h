// A dialog that says that something is being done. It stays for as long as its owner has it, and
// nobody can close it by hand.
#pragma once

#include <memory>

#include <QObject>
#include <QQmlEngine>

namespace ui {

class ProgressDialog : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("C++ shows it")
 public:
  static std::shared_ptr<ProgressDialog> show();
  ~ProgressDialog() override { Q_EMIT over(); }

 Q_SIGNALS:
  void over();

 private:
  ProgressDialog() = default;
};

}  // namespace ui
