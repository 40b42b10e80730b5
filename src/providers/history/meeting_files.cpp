#include "providers/history/meeting_files.h"

#include "core/utils/file_names.h"
#include "data/repositories/meeting_repository.h"
#include "providers/history/downloads.h"

using namespace Qt::StringLiterals;

namespace providers {
namespace {

using Transfer = std::shared_ptr<core::Transfer>;

QString extensionOf(BoardFormat format) {
  return format == BoardFormat::picture ? u"png"_s : u"json"_s;
}

}  // namespace

QString fileNameOf(const data::Recording& recording) {
  const QString end = u".mp4"_s;
  const auto name =
      core::plainFileName(recording.name, u"recording-"_s + QString::number(recording.id));
  return name.endsWith(end, Qt::CaseInsensitive) ? name : name + end;
}

QString fileNameOf(const data::WhiteboardSummary& board, BoardFormat format) {
  return core::plainFileName(board.title.value_or(QString()),
                             u"whiteboard-"_s + QString::number(board.id)) +
         u'.' + extensionOf(format);
}

std::optional<QString> webAddressOf(const data::Recording& recording, RecordingUse use) {
  const auto& address = use == RecordingUse::play ? recording.playbackUrl : recording.downloadUrl;
  return address && kit::isWebAddress(*address) ? address : std::nullopt;
}

QString downloadKey(const data::Recording& recording) {
  return u"recording/"_s + QString::number(recording.id);
}
QString downloadKey(const data::WhiteboardSummary& board, BoardFormat format) {
  return u"whiteboard/"_s + QString::number(board.id) + u'.' + extensionOf(format);
}

NewPath downloadRecording(const kit::state::Reader& values, const QString& meetingUuid,
                          const data::Recording& recording) {
  const auto meetings = values.read(data::meetingRepositoryProvider);
  const auto fetch = [=, id = recording.id](Transfer to) {
    return meetings->downloadRecording(meetingUuid, id, std::move(to));
  };
  return values.holder(downloadsProvider)
      ->download(downloadKey(recording), fileNameOf(recording), fetch);
}

NewPath downloadBoard(const kit::state::Reader& values, const QString& meetingUuid,
                      const data::WhiteboardSummary& board, BoardFormat format) {
  const auto boards = values.read(data::whiteboardRepositoryProvider);
  const auto fetch = [=, id = board.id](Transfer to) {
    return boards->downloadBoard(meetingUuid, id, extensionOf(format), std::move(to));
  };
  return values.holder(downloadsProvider)
      ->download(downloadKey(board, format), fileNameOf(board, format), fetch);
}

}  // namespace providers
