// Somebody to invite. The address alone says who it is, whatever its case.
#pragma once

#include <optional>

#include <QHash>
#include <QStringList>

namespace ui {

struct Invitee {
  QString name;  // the address itself when it was typed
  QString email;

  // The address, where the name does not say it already.
  QString addressBelowName() const { return name.isEmpty() || name == email ? QString() : email; }

  static Invitee typed(const QString& address) { return {address, address}; }
  // An address alone, or with a name as mail programs copy it: "Anna Li <anna@x.org>".
  static std::optional<Invitee> read(const QString& text);

  friend bool operator==(const Invitee& a, const Invitee& b) {
    return a.email.toLower() == b.email.toLower();
  }
  friend size_t qHash(const Invitee& one, size_t seed = 0) {
    return qHash(one.email.toLower(), seed);
  }
};

// Behind the last comma, semicolon or line end: before it, people are written to their end.
qsizetype endOfFinished(const QString& text);

// Several people with such signs between them, and what names nobody.
struct ReadInvitees {
  QList<Invitee> people;
  QStringList unread;
};
ReadInvitees readInvitees(const QString& text);

}  // namespace ui
