// The conversation with the desktop's portal: it asks the user what to share and opens the door to
// the pictures. What the user allowed ends with this object.
#pragma once

#include <QDBusConnection>
#include <QDBusServiceWatcher>
#include <QDBusUnixFileDescriptor>
#include <QObject>
#include <QVariantMap>

#include "kit/clock.h"
#include "kit/tasks.h"

namespace media {

class ScreenCast final : public QObject, public std::enable_shared_from_this<ScreenCast> {
  Q_OBJECT

 public:
  struct Source {
    QDBusUnixFileDescriptor pictures;  // a connection to PipeWire
    uint node = 0;
  };

  ScreenCast();
  ~ScreenCast() override;

  // None when the user cancelled or end() came first. Fails with MediaError.
  kit::Task<std::optional<Source>> ask();
  // Takes back the question, or what was allowed.
  void end();

 Q_SIGNALS:
  // The desktop ended the sharing.
  void closed();

 private Q_SLOTS:
  void onResponse(uint response, const QVariantMap& results);
  void onClosed();

 private:
  // How the portal answers a question: 0 done, 1 cancelled, 2 ended otherwise.
  struct Response {
    uint code = 0;
    QVariantMap results;
  };

  kit::Task<std::optional<Source>> converse();
  kit::Task<QVariantMap> properties();
  kit::Task<QString> freshSession();
  kit::Task<QVariantMap> question(QString method, QVariantList arguments, QVariantMap options,
                                  kit::Duration limit);
  kit::Task<QDBusUnixFileDescriptor> openPictures();
  kit::Task<QVariantList> call(QString interface, QString method, QVariantList arguments);
  void listen(const QString& request);
  void closeRemote(const QString& path, const QString& interface);

  QDBusConnection bus_ = QDBusConnection::sessionBus();
  QDBusServiceWatcher portal_;
  kit::SystemClock clock_;
  kit::Completer<Response> response_;
  QString request_;  // while a question is open
  QString session_;
  bool ended_ = false;
};

}  // namespace media
