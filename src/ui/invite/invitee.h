// Somebody to invite. The address alone says who it is, whatever its case.
#pragma once

#include <QHash>
#include <QString>

namespace ui {

struct Invitee {
  QString name;  // the address itself when it was typed
  QString email;

  // The address, where the name does not say it already.
  QString addressBelowName() const { return name.isEmpty() || name == email ? QString() : email; }

  static Invitee typed(const QString& address) { return {address, address}; }

  friend bool operator==(const Invitee& a, const Invitee& b) {
    return a.email.toLower() == b.email.toLower();
  }
  friend size_t qHash(const Invitee& one, size_t seed = 0) {
    return qHash(one.email.toLower(), seed);
  }
};

}  // namespace ui
