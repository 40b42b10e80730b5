// A desktop that answers for its settings, on a bus of its own.
#pragma once

#include <QDBusConnection>
#include <QDBusMessage>
#include <QDBusVariant>
#include <QDBusVirtualObject>
#include <QMap>

#include "private_bus.h"

namespace platform_test {

class SettingsPortal : public QDBusVirtualObject {
 public:
  using Settings = QMap<QString, QVariant>;  // by their keys

  explicit SettingsPortal(const Settings& settings) : settings_(settings) {
    auto desktop = bus_.connect(QStringLiteral("settings"));
    bus_.connect(QStringLiteral("program"));
    desktop.registerVirtualObject(path, this);
    desktop.registerService(QStringLiteral("org.freedesktop.portal.Desktop"));
  }

  static QDBusConnection program() { return QDBusConnection(QStringLiteral("program")); }
  void change(const QString& area, const QString& key, const QVariant& value) const {
    auto change = QDBusMessage::createSignal(
        path, QStringLiteral("org.freedesktop.portal.Settings"), QStringLiteral("SettingChanged"));
    change << area << key << wrapped(value);
    QDBusConnection(QStringLiteral("settings")).send(change);
  }

  QString introspect(const QString&) const override { return {}; }
  bool handleMessage(const QDBusMessage& question, const QDBusConnection& bus) override {
    const QString key = question.arguments().value(1).toString();
    if (!settings_.contains(key))
      return bus.send(question.createErrorReply(
          QStringLiteral("org.freedesktop.portal.Error.NotFound"), QStringLiteral("unknown")));
    return bus.send(question.createReply(wrapped(wrapped(settings_[key]))));
  }

 private:
  static QVariant wrapped(const QVariant& value) {
    return QVariant::fromValue(QDBusVariant(value));
  }

  inline static const QString path = QStringLiteral("/org/freedesktop/portal/desktop");
  Settings settings_;
  PrivateBus bus_;
};

}  // namespace platform_test
