// Messages that the desktop shows beside the program's window. Where it has no service for them,
// nothing happens.
#pragma once

#include <map>
#include <optional>

#include <QDBusConnection>
#include <QDeadlineTimer>
#include <QObject>

#include "kit/task.h"

namespace platform {

class DesktopNotifications : public QObject {
  Q_OBJECT
 public:
  struct Message {
    QString title;
    QString body;
    QString open = {};  // what a click on it does: some desktops make a button of it, or nothing
    bool somebodyWaits = false;
    friend bool operator==(const Message&, const Message&) = default;
  };

  explicit DesktopNotifications(const QDBusConnection& bus = QDBusConnection::sessionBus());
  ~DesktopNotifications() override;  // takes all of them back

  // One for each key: a later one takes the place of the former.
  void show(int key, const Message& message) { want(key, message); }
  void withdraw(int key) { want(key, std::nullopt); }

 Q_SIGNALS:
  // The token lets the program's window come to the front.
  void clicked(int key, const QByteArray& activationToken);

 private Q_SLOTS:
  void takeToken(uint id, const QString& token);
  void takeClick(uint id, const QString& action);
  void takeEnd(uint id, uint reason);

 private:
  // What the service makes of a message.
  struct Ways {
    bool readsMarkup = false;
    // Does not let the program come to the front, or on X11 only below its own list, which keeps
    // the keyboard. For messages that leave the click to it, it opens the window itself.
    bool opensWindow = false;
    // Still shows a message that has gone by, but only one that is "resident" has its button then,
    // and can be taken back. While a screen is shared, it shows none but the critical ones.
    bool forgetsPast = false;
  };

  struct Place {
    std::optional<Message> wanted;
    std::optional<Message> shown;
    uint id = 0;  // the desktop's
    bool isBusy = false;
    Ways ways;
  };

  void want(int key, const std::optional<Message>& message);
  kit::Task<> settle(int key);
  static kit::Task<std::optional<Ways>> askForWays(QDBusConnection bus);
  static QVariantList argumentsFor(uint id, const Message& message, const Ways& ways);
  std::map<int, Place>::iterator placeOf(uint id);
  void noticeOpening();

  QDBusConnection bus_;
  std::map<int, Place> places_;
  QByteArray token_;
  // The message that the user ended last, and for how long that and his coming to the program
  // belong together.
  int ended_ = 0;
  QDeadlineTimer sinceEnd_, sinceArrival_;
};

}  // namespace platform
