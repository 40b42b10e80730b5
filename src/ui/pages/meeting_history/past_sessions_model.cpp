#include "past_sessions_model.h"

#include "chat_export.h"
#include "data/repositories/meeting_repository.h"
#include "l10n/dates.h"
#include "l10n/localization.h"
#include "l10n/sizes.h"
#include "participant_report.h"
#include "platform/file_hand_over.h"
#include "providers/history/meeting_files.h"
#include "ui/navigation/open_page.h"
#include "ui/widgets/toasts.h"

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace ui {
namespace {

using providers::BoardFormat;

QString joined(QStringList parts, const QString& by) {
  parts.removeAll(QString());
  return parts.join(by);
}

// "1.5 KB" keeps its order in every language.
QString sizeOf(const data::Recording& recording) {
  const auto size = recording.sizeLabel();
  return size ? u'\u2066' + l10n::sizeText(*size) + u'\u2069' : QString();
}

QVariantMap lineOf(const data::Recording& recording) {
  const auto texts = l10n::texts();
  const QString made =
      recording.startedAt ? l10n::dayAndTimeText(*recording.startedAt, u"yMMMd"_s) : QString();
  return {
      {u"key"_s, providers::downloadKey(recording)},
      {u"name"_s, recording.name},
      {u"facts"_s,
       joined({made, recording.durationLabel().value_or(QString()), sizeOf(recording)}, u" • "_s)},
      {u"there"_s, recording.available},
      {u"state"_s, recording.available     ? QString()
                   : recording.isActive()  ? texts.room_recordingIndicator()
                   : recording.hasFailed() ? texts.meeting_recordingFailed()
                                           : texts.room_localRecordingSaving()},
      {u"failed"_s, recording.hasFailed()}};
}

QVariantMap lineOf(const data::WhiteboardSummary& board) {
  const auto texts = l10n::texts();
  const QString title = board.title.value_or(QString()).trimmed();
  const QString made =
      board.createdAt ? l10n::dayAndTimeText(*board.createdAt, u"yMMMd"_s) : QString();
  return {{u"boardId"_s, QString::number(board.id)},
          {u"name"_s, title.isEmpty() ? texts.room_whiteboardBanner() : title},
          {u"facts"_s, joined({made, texts.meeting_whiteboardMarks(int(board.opCount))}, u" • "_s)},
          {u"hasImage"_s, board.hasImage},
          {u"pictureKey"_s, providers::downloadKey(board, BoardFormat::picture)},
          {u"dataKey"_s, providers::downloadKey(board, BoardFormat::data)}};
}

template <typename T>
QVariantList linesOf(const QList<T>& things) {
  QVariantList lines;
  for (const auto& thing : things) lines += lineOf(thing);
  return lines;
}

QString clockOf(const std::optional<kit::Instant>& time) {
  return time ? l10n::dateText(*time, u"jm"_s) : QString();
}

const QString nothing = u"—"_s;

}  // namespace

PastSessionsModel::PastSessionsModel()
    : sessions_([](const Row& row) { return row.past.session ? qint64(row.past.session->id) : -1; },
                columns()) {}

QString PastSessionsModel::titleOf(const Row& row) {
  if (const auto start = row.past.startedAt()) return l10n::dayAndTimeText(*start, u"yMMMEd"_s);
  const auto& session = row.past.session;
  const QString title = session ? session->title.value_or(QString()).trimmed() : QString();
  return title.isEmpty() ? l10n::texts().adminStorageRecordings() : title;
}

QList<KeyedListModel<PastSessionsModel::Row>::Column> PastSessionsModel::columns() {
  const auto endedAt = [](const Row& row) {
    return row.past.session ? row.past.session->endedAt : std::nullopt;
  };
  const auto state = [=](const Row& row) {
    const auto texts = l10n::texts();
    if (row.past.isLive()) return texts.meeting_sessionOngoing();
    const auto end = endedAt(row);
    return end ? texts.meeting_sessionEndedAt(clockOf(end)) : QString();
  };
  return {
      {"position", &Row::index},
      {"title", &PastSessionsModel::titleOf},
      {"state", state},
      // Exported chats are named after the number.
      {"stateAndNumber",
       [=](const Row& row) {
         if (row.past.isLive() || !row.past.session) return state(row);
         return joined({state(row), QString::number(row.past.session->id)}, u" · "_s);
       }},
      {"live", [](const Row& row) { return row.past.isLive(); }},
      {"day",
       [](const Row& row) {
         const auto start = row.past.startedAt();
         return start ? l10n::dateText(*start, u"MMM d, y"_s) : nothing;
       }},
      {"hours",
       [=](const Row& row) {
         return joined({clockOf(row.past.startedAt()), clockOf(endedAt(row))}, u" - "_s);
       }},
      {"duration",
       [](const Row& row) {
         return row.past.session ? row.past.session->durationLabel().value_or(nothing) : nothing;
       }},
      {"attendees", [](const Row& row) { return int(row.past.attendees()); }},
      {"hasSession", [](const Row& row) { return row.past.session.has_value(); }},
      {"hasChat", [](const Row& row) { return row.past.hasChat(); }},
      {"messages",
       [](const Row& row) { return row.past.session ? int(row.past.session->messageCount) : 0; }},
      {"recordings", [](const Row& row) { return linesOf(row.past.recordings); }},
      {"boards", [](const Row& row) { return linesOf(row.boards); }},
  };
}

void PastSessionsModel::start() {
  follow(providers::pastSessionsProvider(meetingId_), [this](const auto& past) {
    tellFailedReload(past_, past);
    past_ = past;
    fill();
  });
  follow(providers::meetingWhiteboardsProvider(meetingId_), [this](const auto& boards) {
    boards_ = boards;
    fill();
  });
  follow(providers::downloadsProvider, [this](const auto& running) {
    downloads_.clear();
    for (const auto& [key, progress] : running.asKeyValueRange())
      downloads_[key] = progress.percent().value_or(0);
    Q_EMIT downloadsChanged();
  });
}

void PastSessionsModel::fill() {
  const auto boards = boards_.data().value_or(providers::Whiteboards());
  QList<Row> rows;
  for (const auto& past : past_.data().value_or(QList<providers::PastSession>()))
    rows += Row{int(rows.size()), past, providers::boardsOf(boards, past)};
  sessions_.setRows(rows);
  Q_EMIT changed();
}

QVariantList PastSessionsModel::boards() const {
  // Until the sessions are known, each board may be one of theirs.
  if (!past_.hasData() && !past_.hasError()) return {};
  return linesOf(providers::otherBoards(boards_.data().value_or(providers::Whiteboards()),
                                        past_.data().value_or(QList<providers::PastSession>())));
}

void PastSessionsModel::reload() {
  container().invalidate(providers::pastSessionsProvider(meetingId_));
}
void PastSessionsModel::reloadBoards() {
  container().invalidate(providers::meetingWhiteboardsProvider(meetingId_));
}

// --- Files ---

const data::Recording* PastSessionsModel::recording(const QString& key) const {
  for (const auto& row : sessions_.rows())
    for (const auto& recording : row.past.recordings)
      if (providers::downloadKey(recording) == key) return &recording;
  return nullptr;
}

void PastSessionsModel::play(const QString& key) {
  if (const auto* found = recording(key))
    kit::spawn(openRecording(*found, true), u"[history] opening a recording"_s);
}

void PastSessionsModel::download(const QString& key) {
  if (downloads_.contains(key))
    return container().holder(providers::downloadsProvider)->cancel(key);
  if (const auto* found = recording(key))
    return kit::spawn(openRecording(*found, false), u"[history] fetching a recording"_s);
  for (const auto& board : boards_.data().value_or(providers::Whiteboards()))
    for (const auto format : {BoardFormat::picture, BoardFormat::data})
      if (providers::downloadKey(board, format) == key)
        return kit::spawn(fetchBoard(board, format == BoardFormat::picture),
                          u"[history] fetching a whiteboard"_s);
}

kit::Task<> PastSessionsModel::openRecording(data::Recording recording, bool play) {
  const auto open = life();
  const auto use = play ? providers::RecordingUse::play : providers::RecordingUse::download;
  bool done = false;
  if (auto address = providers::webAddressOf(recording, use)) {
    try {
      // Addresses age while the page stands open. A browser that opens late is in the way.
      const auto repository = container().read(data::meetingRepositoryProvider);
      const auto clock = container().read(kit::clockProvider);
      const auto recordings =
          co_await kit::withTimeout(*clock, 3s, repository->listRecordings(meetingId_));
      for (const auto& one : recordings)
        if (one.id == recording.id) address = providers::webAddressOf(one, use).value_or(*address);
    } catch (const std::exception&) {
      // Then the one from before has to do.
    }
    done = platform::openWebAddress(*address);
  } else {
    try {
      const auto path = co_await providers::downloadRecording(container(), meetingId_, recording);
      if (path) showSavedToast(*path);
      if (path && open) platform::showFolderOf(*path);
      done = true;
    } catch (const std::exception&) {
      // Whatever went wrong, the user can only try again.
    }
  }
  if (!done) showAppToast(l10n::texts().meeting_recordingActionFailed());
}

kit::Task<> PastSessionsModel::fetchBoard(data::WhiteboardSummary board, bool picture) {
  const auto open = life();
  bool done = false;
  try {
    const auto path = co_await providers::downloadBoard(
        container(), meetingId_, board, picture ? BoardFormat::picture : BoardFormat::data);
    if (path) showSavedToast(*path);
    if (path && open) platform::showFolderOf(*path);
    done = true;
  } catch (const std::exception&) {
    // Whatever went wrong, the user can only try again.
  }
  if (!done) showAppToast(l10n::texts().meeting_whiteboardDownloadFailed());
}

void PastSessionsModel::viewBoard(qint64 boardId) {
  for (const auto& board : boards_.data().value_or(providers::Whiteboards()))
    if (board.id == boardId && !looking_)
      return kit::spawn(fetchPicture(board), u"[history] looking at a whiteboard"_s);
}

kit::Task<> PastSessionsModel::fetchPicture(data::WhiteboardSummary board) {
  const auto open = life();
  looking_ = true;
  QByteArray picture;
  try {
    picture = co_await container()
                  .read(data::whiteboardRepositoryProvider)
                  ->fetchPicture(meetingId_, board.id);
  } catch (const std::exception&) {
    // Said below.
  }
  if (!open) co_return;
  looking_ = false;
  if (!picture.startsWith("\x89PNG"))
    showAppToast(l10n::texts().meeting_whiteboardDownloadFailed());
  else
    Q_EMIT boardShown(u"data:image/png;base64,"_s + QString::fromLatin1(picture.toBase64()),
                      providers::downloadKey(board, BoardFormat::picture));
}

// --- Chats and reports ---

const PastSessionsModel::Row* PastSessionsModel::at(int session) const {
  return session >= 0 && session < sessions_.rows().size() ? &sessions_.rows()[session] : nullptr;
}

void PastSessionsModel::openChat(int session) {
  const auto* row = at(session);
  if (!row) return;
  QVariantMap about{{u"title"_s, titleOf(*row)}};
  if (row->past.session) about[u"sessionId"_s] = QString::number(row->past.session->id);
  openPage(container(), u"/meetings/"_s + kit::encodeSegment(meetingId_) + u"/chat"_s, about)
      .detach();
}

void PastSessionsModel::exportChat(int session) {
  const auto* row = at(session);
  if (!row) return;
  const auto id = row->past.session ? std::optional(row->past.session->id) : std::nullopt;
  kit::spawn(exportStoredChat(container(), {meetingId_, id, {}}), u"[history] exporting a chat"_s);
}

void PastSessionsModel::openReport(int session) {
  const auto* row = at(session);
  if (!row) return;
  const auto& held = row->past.session;
  showParticipantReportDialog(meetingId_, held ? std::optional(held->id) : std::nullopt,
                              held ? held->title : std::nullopt);
}

}  // namespace ui
