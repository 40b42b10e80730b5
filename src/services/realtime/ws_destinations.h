// Addresses of the realtime channel that several share.
#pragma once

#include <QString>

namespace services {

struct WsDestinations {
  static QString meetingEvents(const QString& meetingId) { return meeting(u"/topic", meetingId); }
  static QString meetingParticipants(const QString& meetingId) {
    return meeting(u"/topic", meetingId, u"/participants");
  }
  static QString meetingHosts(const QString& meetingId) {
    return meeting(u"/topic", meetingId, u"/hosts");
  }
  static QString handRaise(const QString& meetingId) {
    return meeting(u"/app", meetingId, u"/participant/hand-raise");
  }
  static QString userSession(const QString& userId) {
    return QStringLiteral("/topic/user/") + userId + QStringLiteral("/session");
  }
  static QString userProfile(const QString& userId) {
    return QStringLiteral("/topic/user/") + userId + QStringLiteral("/profile");
  }

 private:
  static QString meeting(QStringView kind, const QString& id, QStringView part = {}) {
    return kind.toString().append(u"/meeting/").append(id).append(part);
  }
};

}  // namespace services
