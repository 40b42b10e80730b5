#include "host/media_plugins.h"

#include <QPromise>
#include <QThreadPool>

#include "kit/tasks.h"
#include "native/background_engine/segmentation.h"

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

// Long enough for the window to stand still, so it happens on another thread.
kit::Task<> loadModel(kit::Completer<> loaded) {
  const auto promise = std::make_shared<QPromise<bool>>();
  promise->start();
  QThreadPool::globalInstance()->start([promise] {
    std::string reason;  // Kept for those who ask again.
    promise->addResult(native::isSegmentationModelAvailable(reason));
    promise->finish();
  });
  const auto answer = promise->future();
  co_await kit::arrival(answer);
  loaded.complete();
}

}  // namespace

MediaPlugins::MediaPlugins(Messenger& messenger, std::shared_ptr<media::TrackDirectory> directory)
    : messenger_(messenger), tracks_(std::move(directory)) {
  messenger_.answer(effectsName, [this](const QString& method, const QVariant& arguments) {
    return answerEffects(method, arguments);
  });
  messenger_.answer(recordingName, [this](const QString& method, const QVariant& arguments) {
    return arrival(recording_.handle(method, arguments), method);
  });
}

MediaPlugins::~MediaPlugins() {
  messenger_.answer(effectsName, {});
  messenger_.answer(recordingName, {});
}

// Calls that come while the model loads wait, too, and keep their order.
kit::Task<QVariant> MediaPlugins::answerEffects(QString method, QVariant arguments) {
  const std::weak_ptr<BackgroundEffectsChannel> effects = effects_;
  if (!model_ && method == QLatin1String("applyEffect")) {
    model_.emplace();
    loadModel(*model_).detach();
  }
  if (const auto model = model_) co_await *model;
  const auto present = effects.lock();
  if (!present) throw ChannelError(QStringLiteral("closed"), QStringLiteral("The engine is gone"));
  co_return valueOf(present->handle(method, arguments), effectsName, method);
}

}  // namespace host
