/*
 * Builds the three kinds of channel reply and reads typed values out of Qt variants, leaving the
 * fields a kind does not use empty.
 */
#include "native/channel/channel_reply.h"

namespace native {

ChannelReply ChannelReply::success(QVariant value) {
  return {Kind::Success, std::move(value), {}, {}};
}

ChannelReply ChannelReply::error(const char* code, const std::string& message) {
  return {Kind::Error, {}, QString::fromUtf8(code), QString::fromStdString(message)};
}

ChannelReply ChannelReply::notImplemented() { return {Kind::NotImplemented, {}, {}, {}}; }

bool isMap(const QVariant& value) { return value.typeId() == QMetaType::QVariantMap; }

std::string textOf(const QVariantMap& arguments, const char* key) {
  const QVariant value = arguments.value(QString::fromUtf8(key));
  // No conversion takes place: a number gives an empty string, as does a missing key.
  return value.typeId() == QMetaType::QString ? value.toString().toStdString() : std::string();
}

}  // namespace native
