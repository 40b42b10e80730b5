// What an engine answers to a named method call of the application, and how it reads the arguments.
#pragma once

#include <QString>
#include <QVariant>

#include <string>

namespace native {

struct ChannelReply {
  enum class Kind { Success, Error, NotImplemented };

  Kind kind = Kind::Success;
  QVariant value;  // Of a success; invalid for none.
  QString code;    // Of an error.
  QString message;

  static ChannelReply success(QVariant value = {});
  static ChannelReply error(const char* code, const std::string& message);
  static ChannelReply notImplemented();

  bool operator==(const ChannelReply&) const = default;
};

bool isMap(const QVariant& value);

// The text under a key; anything that is not a text reads as empty.
std::string textOf(const QVariantMap& arguments, const char* key);

}  // namespace native
