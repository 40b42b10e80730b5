#include "host/media_plugins.h"

#include "kit/tasks.h"

namespace host {
namespace {

using native::BackgroundEffectsChannel;
using native::LocalRecordingChannel;

const QString effectsName = QString::fromLatin1(BackgroundEffectsChannel::name);
const QString recordingName = QString::fromLatin1(LocalRecordingChannel::name);

QVariant valueOf(const native::ChannelReply& reply, const QString& channel, const QString& method) {
  using enum native::ChannelReply::Kind;
  if (reply.kind == Error) throw ChannelError(reply.code, reply.message);
  if (reply.kind == NotImplemented) throw MethodMissing(channel, method);
  return reply.value;
}

kit::Task<QVariant> arrival(QFuture<native::ChannelReply> answer, QString method) {
  if (answer.isFinished()) co_return valueOf(answer.result(), recordingName, method);
  const auto reply = co_await kit::arrival(answer);
  if (!reply) throw ChannelError(QStringLiteral("closed"), QStringLiteral("The recorder is gone"));
  co_return valueOf(*reply, recordingName, method);
}

kit::Task<QVariant> ready(QVariant value) { co_return value; }

}  // namespace

MediaPlugins::MediaPlugins(Messenger& messenger, std::shared_ptr<media::TrackDirectory> directory)
    : messenger_(messenger), tracks_(std::move(directory)) {
  messenger_.answer(effectsName, [this](const QString& method, const QVariant& arguments) {
    return ready(valueOf(effects_.handle(method, arguments), effectsName, method));
  });
  messenger_.answer(recordingName, [this](const QString& method, const QVariant& arguments) {
    return arrival(recording_.handle(method, arguments), method);
  });
}

MediaPlugins::~MediaPlugins() {
  messenger_.answer(effectsName, {});
  messenger_.answer(recordingName, {});
}

}  // namespace host
