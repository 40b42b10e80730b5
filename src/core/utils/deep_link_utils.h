// Links to meetings: taking the meeting out of whatever was pasted, scanned or clicked, and
// writing the link that people share.
#pragma once

#include <optional>

#include <QString>

namespace core {

struct DeepLinkUtils {
  // The meeting that a text names. A text that is no link is taken as the number itself.
  static std::optional<QString> extractMeetingId(const QString& text);
  static std::optional<QString> extractMeetingPassword(const QString& text);
  // A link to a meeting with more text behind it: nobody is still typing it.
  static bool isInvitation(const QString& text);

  static QString buildWebJoinLink(const QString& meetingId, const QString& passcode = QString());

  // How a passcode travels in a link.
  static QString encodePasscode(const QString& passcode);
  static std::optional<QString> decodePasscode(const QString& encoded);
};

}  // namespace core
