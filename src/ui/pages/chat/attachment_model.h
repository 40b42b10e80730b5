// A file in a message: where it is, and how it is opened.
#pragma once

#include <QQmlEngine>

#include "data/models/chat.h"
#include "kit/state/async_value.h"
#include "ui/model/page_model.h"

namespace providers {
struct ChatAttachmentLinks;
}

namespace ui {

class AttachmentModel : public PageModel {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QString meetingId MEMBER meetingId_ FINAL REQUIRED)
  // As the message list gives it.
  Q_PROPERTY(QVariantMap attachment MEMBER attachment_ FINAL REQUIRED)
  // Pictures show at once and need their addresses; others when they are opened.
  Q_PROPERTY(bool eager MEMBER eager_ FINAL)

  Q_PROPERTY(bool loading READ loading NOTIFY changed FINAL)
  // Somebody waits for the file.
  Q_PROPERTY(bool opening READ opening NOTIFY changed FINAL)
  Q_PROPERTY(bool denied READ denied NOTIFY changed FINAL)
  // Web addresses or empty.
  Q_PROPERTY(QString smallPicture READ smallPicture NOTIFY changed FINAL)
  Q_PROPERTY(QString viewUrl READ viewUrl NOTIFY changed FINAL)

  Q_PROPERTY(QString fileName READ fileName NOTIFY changed FINAL)
  Q_PROPERTY(QString iconName READ iconName NOTIFY changed FINAL)
  Q_PROPERTY(QString sizeText READ sizeText NOTIFY changed FINAL)
  Q_PROPERTY(qint64 durationMs READ durationMs NOTIFY changed FINAL)

 public:
  bool loading() const { return eager_ && !links_ && !failed_; }
  bool opening() const { return opening_; }
  bool denied() const { return failed_; }
  QString smallPicture() const;
  QString viewUrl() const;
  QString fileName() const { return attachment_[QStringLiteral("fileName")].toString(); }
  QString iconName() const;
  QString sizeText() const;
  qint64 durationMs() const { return attachment_[QStringLiteral("durationMs")].toLongLong(); }

  // In the browser; office documents in a viewer.
  Q_INVOKABLE void open();
  Q_INVOKABLE void download();
  // Then `playable` tells the address.
  Q_INVOKABLE void play();
  // The picture was not at its address: addresses age. Once, for not every picture is there.
  Q_INVOKABLE void askAnew();

 Q_SIGNALS:
  void playable(const QString& url);

 protected:
  void start() override;

 private:
  struct Links {
    QString view;
    QString download;
    QString thumbnail;
  };
  using Choice = std::function<QString(const Links&)>;
  using Use = std::function<void(const QString&)>;

  bool isStored() const { return attachment_.contains(QStringLiteral("id")); }
  std::int64_t id() const { return attachment_[QStringLiteral("id")].toLongLong(); }
  Links uploaded() const;
  static Links of(const providers::ChatAttachmentLinks& links);
  // Uses one of its addresses, or says that there is no access.
  void bring(Choice choice, Use use);
  kit::Task<> ask(Choice choice, Use use);

  QString meetingId_;
  QVariantMap attachment_;
  bool eager_ = false;
  bool askedAnew_ = false;
  bool failed_ = false;
  bool opening_ = false;
  std::optional<Links> links_;  // of what is shown at once
};

// "734 B", "12 KB", "3.4 MB"
QString fileSizeText(std::int64_t bytes);
QString fileIcon(const QString& mimeType);
// Whether a browser needs help to show it.
bool isOfficeDocument(const QString& mimeType, const QString& fileName);

}  // namespace ui
