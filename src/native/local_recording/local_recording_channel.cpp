#include "native/local_recording/local_recording_channel.h"

#include "native/local_recording/recorded_file.h"
#include "platform/folders.h"

#include <QDir>
#include <QLoggingCategory>
#include <QPromise>

#include <cmath>

namespace native {
namespace {

// Silent unless asked for, by the rule "palvora.localrec.debug=true".
Q_LOGGING_CATEGORY(recording, "palvora.localrec", QtWarningMsg)

void logLine(const std::string& message) {
  qCDebug(recording).noquote() << "[localrec]" << QString::fromStdString(message);
}

int numberOf(const QVariantMap& arguments, const char* key, int otherwise = 0) {
  const QVariant value = arguments.value(QString::fromUtf8(key));
  switch (value.typeId()) {
    case QMetaType::Int:
    case QMetaType::LongLong:
    case QMetaType::Double: {
      const double number = value.toDouble();
      if (std::isnan(number)) return otherwise;
      return static_cast<int>(std::clamp(number, -2147483648.0, 2147483647.0));
    }
    default:
      return otherwise;
  }
}

bool flagOf(const QVariantMap& arguments, const char* key) {
  const QVariant value = arguments.value(QString::fromUtf8(key));
  return value.typeId() == QMetaType::Bool && value.toBool();
}

bool isPlainName(const QString& name) {
  return !name.isEmpty() && name != QLatin1String(".") && name != QLatin1String("..") &&
         !name.contains(u'/') && !name.contains(u'\\') && !name.contains(QChar(u'\0'));
}

SceneTile tileOf(const QVariantMap& tile) {
  return {.source = textOf(tile, "source"),
          .x = numberOf(tile, "x"),
          .y = numberOf(tile, "y"),
          .w = numberOf(tile, "w"),
          .h = numberOf(tile, "h"),
          .share = flagOf(tile, "share"),
          .speaking = flagOf(tile, "speaking"),
          .label = textOf(tile, "label")};
}

ChannelReply replyFor(const LocalRecorder::Result& result) {
  if (!result.playable && result.diskFull)
    return ChannelReply::error("disk_full", "There was no room for the recording: " + result.path);
  if (!result.playable && result.exitCode != 0)
    return ChannelReply::error("ffmpeg", "ffmpeg exited with " + std::to_string(result.exitCode));
  if (!result.playable)
    return ChannelReply::error("io", "The recording could not be written whole: " + result.path);
  QVariantMap reply{{QStringLiteral("path"), QString::fromStdString(result.path)},
                    {QStringLiteral("durationMs"), QVariant::fromValue<qint64>(result.durationMs)}};
  if (result.partial) reply[QStringLiteral("partial")] = true;
  if (result.partial && result.diskFull) reply[QStringLiteral("diskFull")] = true;
  return ChannelReply::success(reply);
}

}  // namespace

LocalRecordingChannel::LocalRecordingChannel(const MediaTracks& tracks,
                                             std::shared_ptr<RecordingClock> clock)
    : recorder_(logLine, std::move(clock)), taps_(tracks, recorder_.sources(), logLine) {}

LocalRecordingChannel::~LocalRecordingChannel() {
  taps_.removeAll();
  for (auto* thread : {&finisher_, &finder_})
    if (thread->joinable()) thread->join();
}

QFuture<ChannelReply> LocalRecordingChannel::handle(const QString& method,
                                                    const QVariant& arguments) {
  using Self = LocalRecordingChannel;
  using Answer = ChannelReply (*)(Self&, const QVariantMap&);
  static const std::map<QString, Answer> answers = {
      {QStringLiteral("isSupported"),
       [](Self& self, const QVariantMap&) { return ChannelReply::success(self.isSupported()); }},
      {QStringLiteral("start"), [](Self& self, const QVariantMap& map) { return self.start(map); }},
      {QStringLiteral("setBitmap"),
       [](Self& self, const QVariantMap& map) { return self.setBitmap(map); }},
      {QStringLiteral("updateScene"),
       [](Self& self, const QVariantMap& map) { return self.updateScene(map); }},
      {QStringLiteral("pause"), [](Self& self, const QVariantMap&) { return self.pause(); }},
      {QStringLiteral("resume"), [](Self& self, const QVariantMap&) { return self.resume(); }},
      {QStringLiteral("abort"), [](Self& self, const QVariantMap&) { return self.abort(); }},
  };
  if (method == QLatin1String("stop")) return stop();
  const QVariantMap map = isMap(arguments) ? arguments.toMap() : QVariantMap();
  if (method == QLatin1String("prepare")) return prepare(map);
  const auto answer = answers.find(method);
  return QtFuture::makeReadyFuture(answer == answers.end() ? ChannelReply::notImplemented()
                                                           : answer->second(*this, map));
}

bool LocalRecordingChannel::isSupported() const { return !findFfmpeg().empty(); }

QFuture<ChannelReply> LocalRecordingChannel::prepare(const QVariantMap& arguments) {
  const ChannelReply reply = chooseFile(arguments);
  const std::string ffmpeg = findFfmpeg();
  if (reply.kind != ChannelReply::Kind::Success || ffmpeg == ffmpegPath_)
    return QtFuture::makeReadyFuture(reply);
  if (finder_.joinable()) finder_.join();
  ffmpegPath_ = ffmpeg;
  QPromise<ChannelReply> promise;
  promise.start();
  QFuture<ChannelReply> future = promise.future();
  finder_ = std::thread([this, reply, ffmpeg, promise = std::move(promise)]() mutable {
    encoder_ = findEncoder(ffmpeg);
    promise.addResult(reply);
    promise.finish();
  });
  return future;
}

ChannelReply LocalRecordingChannel::chooseFile(const QVariantMap& arguments) {
  const QString fileName = QString::fromStdString(textOf(arguments, "fileName"));
  if (!isPlainName(fileName)) return ChannelReply::error("invalid_args", "fileName is required");
  if (!isSupported()) return ChannelReply::error("unsupported", "ffmpeg is not available");
  const QString videos = platform::videosFolder();
  const QDir folder(videos + u'/' + QString::fromStdString(textOf(arguments, "appName")));
  const bool exists = folder.mkpath(QStringLiteral("."));
  if (isDiskFull((exists ? folder.path() : videos).toStdString()))
    return ChannelReply::error("disk_full", "There is no room for a recording");
  if (!exists) return ChannelReply::error("io", "No folder for recordings");
  const QString path = QDir::cleanPath(folder.filePath(fileName));
  preparedPath_ = path.toStdString();
  return ChannelReply::success(path);
}

ChannelReply LocalRecordingChannel::start(const QVariantMap& arguments) {
  if (preparedPath_.empty()) return ChannelReply::error("state", "prepare() first");
  RecorderConfig config;
  config.width = numberOf(arguments, "width", config.width);
  config.height = numberOf(arguments, "height", config.height);
  config.fps = numberOf(arguments, "fps", config.fps);
  config.videoBitrate = numberOf(arguments, "videoBitrate", config.videoBitrate);
  if (finder_.joinable()) finder_.join();
  config.ffmpegPath = ffmpegPath_;
  config.encoder = encoder_;
  config.outputPath = preparedPath_;
  std::string errorText;
  if (!recorder_.start(config, errorText)) return ChannelReply::error("start_failed", errorText);
  return ChannelReply::success();
}

ChannelReply LocalRecordingChannel::setBitmap(const QVariantMap& arguments) {
  const std::string id = textOf(arguments, "id");
  SceneBitmap bitmap{numberOf(arguments, "width"), numberOf(arguments, "height"), {}};
  const QByteArray rgba = arguments.value(QStringLiteral("rgba")).toByteArray();
  const qint64 size = qint64{4} * bitmap.width * bitmap.height;
  if (id.empty() || bitmap.width <= 0 || bitmap.height <= 0 || rgba.size() < size)
    return ChannelReply::error("invalid_args", "id, width, height and rgba are required");
  bitmap.pixels.assign(rgba.begin(), rgba.begin() + size);
  for (std::size_t i = 0; i < bitmap.pixels.size(); i += 4)
    std::swap(bitmap.pixels[i], bitmap.pixels[i + 2]);
  recorder_.compositor().setBitmap(id, std::move(bitmap));
  return ChannelReply::success();
}

ChannelReply LocalRecordingChannel::updateScene(const QVariantMap& arguments) {
  Scene scene{{}, textOf(arguments, "clock")};
  std::vector<std::string> videoIds, audioIds;
  for (const QVariant& tile : arguments.value(QStringLiteral("tiles")).toList()) {
    if (!isMap(tile)) continue;
    scene.tiles.push_back(tileOf(tile.toMap()));
    if (!scene.tiles.back().source.empty()) videoIds.push_back(scene.tiles.back().source);
  }
  for (const QVariant& id : arguments.value(QStringLiteral("audio")).toList())
    if (id.typeId() == QMetaType::QString && !id.toString().isEmpty())
      audioIds.push_back(id.toString().toStdString());
  taps_.updateVideo(videoIds);
  taps_.updateAudio(audioIds);
  recorder_.compositor().setScene(std::move(scene));
  if (recorder_.hasFailed())
    return ChannelReply::error("ended", "The recorder has stopped writing");
  return ChannelReply::success();
}

ChannelReply LocalRecordingChannel::pause() {
  recorder_.pause();
  return ChannelReply::success();
}

ChannelReply LocalRecordingChannel::resume() {
  recorder_.resume();
  return ChannelReply::success();
}

ChannelReply LocalRecordingChannel::abort() {
  taps_.removeAll();
  recorder_.abort();
  preparedPath_.clear();
  return ChannelReply::success();
}

QFuture<ChannelReply> LocalRecordingChannel::stop() {
  taps_.removeAll();
  preparedPath_.clear();
  if (!recorder_.isRecording()) return QtFuture::makeReadyFuture(replyFor({}));
  if (finisher_.joinable()) finisher_.join();  // That of the recording before; it has ended.
  QPromise<ChannelReply> promise;
  promise.start();
  QFuture<ChannelReply> reply = promise.future();
  finisher_ = std::thread([this, promise = std::move(promise)]() mutable {
    promise.addResult(replyFor(recorder_.finish()));
    promise.finish();
  });
  return reply;
}

}  // namespace native
