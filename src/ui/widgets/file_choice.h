// Lets the user choose files in a window of Qt's, on every desktop. GTK's marks the first file by
// itself, which Enter would send; on Wayland it goes behind the page, which waits for it.
#pragma once

#include <QFileDialog>
#include <QPointer>
#include <QQuickItem>

namespace ui {

class FileChoice : public QObject {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QString title MEMBER title_)
  // As in "Photo (*.jpg *.png)"; without one, any file.
  Q_PROPERTY(QString filter MEMBER filter_)
  // Where it begins, if not where a file was chosen last.
  Q_PROPERTY(QUrl folder MEMBER folder_)
  Q_PROPERTY(bool several MEMBER several_)

 public:
  FileChoice();
  ~FileChoice() override { close(); }

  // Over the window of that item. Asked again, it begins anew.
  Q_INVOKABLE void open(const QQuickItem* page);
  Q_INVOKABLE void close();

 Q_SIGNALS:
  void chosen(const QList<QUrl>& files);

 protected:
  bool eventFilter(QObject* window, QEvent* event) override;

 private:
  QString title_;
  QString filter_;
  QUrl folder_;
  bool several_ = false;
  QPointer<QFileDialog> dialog_;
  QWindow* used_ = nullptr;  // where he has pressed last: this one's, or the page's
};

}  // namespace ui
