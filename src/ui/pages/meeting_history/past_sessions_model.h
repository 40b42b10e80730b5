// The sessions a meeting has held, with their recordings, whiteboards and chats.
#pragma once

#include <QtQml/qqmlregistration.h>

#include "providers/history/downloads.h"
#include "providers/history/past_sessions.h"
#include "ui/model/keyed_list_model.h"
#include "ui/model/page_model.h"

namespace ui {

class PastSessionsModel : public PageModel {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QString meetingId MEMBER meetingId_ FINAL)
  Q_PROPERTY(QAbstractListModel* sessions READ sessions CONSTANT FINAL)
  // Those of no session in the list.
  Q_PROPERTY(QVariantList boards READ boards NOTIFY changed FINAL)
  Q_PROPERTY(bool failed READ failed NOTIFY changed FINAL)
  Q_PROPERTY(bool boardsFailed READ boardsFailed NOTIFY changed FINAL)
  // Per cent of the files that are on their way, by key.
  Q_PROPERTY(QVariantMap downloads READ downloads NOTIFY downloadsChanged FINAL)

 public:
  PastSessionsModel();

  QAbstractListModel* sessions() { return &sessions_; }
  QVariantList boards() const;
  bool failed() const { return past_.hasError() && !past_.hasData(); }
  bool boardsFailed() const { return boards_.hasError(); }
  const QVariantMap& downloads() const { return downloads_; }

  Q_INVOKABLE void reload();
  Q_INVOKABLE void reloadBoards();
  // Recordings and whiteboards by their keys. Who asks again for one on its way stops it.
  Q_INVOKABLE void play(const QString& key);
  Q_INVOKABLE void download(const QString& key);
  Q_INVOKABLE void viewBoard(qint64 boardId);
  Q_INVOKABLE void openChat(int session);
  Q_INVOKABLE void exportChat(int session);
  Q_INVOKABLE void openReport(int session);

 Q_SIGNALS:
  void downloadsChanged();
  // A whiteboard's picture has come: `picture` is an address for an Image.
  void boardShown(const QString& picture, const QString& downloadKey);

 protected:
  void start() override;

 private:
  struct Row {
    int index = 0;
    providers::PastSession past;
    providers::Whiteboards boards;
    friend bool operator==(const Row&, const Row&) = default;
  };
  static QList<KeyedListModel<Row>::Column> columns();
  static QString titleOf(const Row& row);
  void fill();
  const Row* at(int session) const;
  const data::Recording* recording(const QString& key) const;

  kit::Task<> openRecording(data::Recording recording, bool play);
  kit::Task<> fetchBoard(data::WhiteboardSummary board, bool picture);
  kit::Task<> fetchPicture(data::WhiteboardSummary board);

  QString meetingId_;
  kit::AsyncValue<QList<providers::PastSession>> past_;
  kit::AsyncValue<providers::Whiteboards> boards_;
  KeyedListModel<Row> sessions_;
  QVariantMap downloads_;
  bool looking_ = false;
};

}  // namespace ui
