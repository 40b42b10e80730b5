#include "data/repositories/whiteboard_repository.h"

using namespace Qt::StringLiterals;

namespace data {
namespace {

using core::ApiEndpoints;
using kit::Json;
using kit::Task;

using Board = WhiteboardSummary;
constexpr Field<Board> boardFields[] = {
    field<&Board::id>,          unkept<Board, QString>("boardUuid"),
    field<&Board::title>,       field<&Board::opCount>,
    field<&Board::sessionId>,   field<&Board::hasImage>,
    lenient<&Board::createdAt>,
};

// The document comes as an object or as a text that holds one.
Json readBoard(Json reply) {
  if (reply.is_object()) return reply;
  if (!reply.is_string() || reply.get_ref<const std::string&>().empty()) return Json::object();
  auto board = kit::parseJson(reply.get<QString>());
  if (!board) throw RecordError("The whiteboard is no JSON");
  return board->is_object() ? *std::move(board) : Json::object();
}

}  // namespace

WhiteboardSummary WhiteboardSummary::fromJson(const Json& json) {
  return readRecord(json, boardFields);
}

Task<QList<WhiteboardSummary>> WhiteboardRepository::listBoards(const QString& meetingId) {
  return reading(client_->get(ApiEndpoints::whiteboards(meetingId)), [](const Json& reply) {
    return lenientList<WhiteboardSummary>(reply, "whiteboards");
  });
}

Task<Json> WhiteboardRepository::fetchLiveBoard(const QString& meetingId, const QString& boardUuid,
                                                const ChatToken& token) {
  return reading(
      client_->get(ApiEndpoints::whiteboardLive(meetingId, boardUuid), {}, chatTokenHeader(token)),
      readBoard);
}

Task<std::optional<Json>> WhiteboardRepository::fetchSavedBoard(QString meetingId,
                                                                QString boardUuid) {
  const auto list = co_await client_->get(ApiEndpoints::whiteboards(meetingId));
  const auto& boards = memberOf(list.data, "whiteboards");
  if (!boards.is_array()) co_return std::nullopt;
  for (const auto& board : boards) {
    const auto id = kit::integerMember(board, "id");
    if (!id || kit::textMember(board, "boardUuid") != boardUuid) continue;
    const QString path = ApiEndpoints::whiteboardDownload(meetingId, *id);
    co_return co_await reading(client_->get(path, {{u"format"_s, u"json"_s}}), readBoard);
  }
  co_return std::nullopt;
}

Task<> WhiteboardRepository::uploadSnapshot(const QString& meetingId, const QString& boardUuid,
                                            const WhiteboardSnapshot& snapshot,
                                            const ChatToken& token) {
  core::FormData form;
  form.files += {u"board"_s, u"board.json"_s, u"application/json"_s, snapshot.board};
  if (!snapshot.png.isEmpty())
    form.files += {u"image"_s, u"board.png"_s, u"image/png"_s, snapshot.png};
  kit::QueryItems query{{u"opCount"_s, QString::number(snapshot.opCount)}};
  if (!snapshot.title.isEmpty()) query += {u"title"_s, snapshot.title};
  return finishing(client_->post<QString>(ApiEndpoints::whiteboardSnapshot(meetingId, boardUuid),
                                          form, query, chatTokenHeader(token)));
}

Task<> WhiteboardRepository::downloadBoard(const QString& meetingId, std::int64_t whiteboardId,
                                           const QString& format,
                                           std::shared_ptr<core::Transfer> to) {
  return client_->download(ApiEndpoints::whiteboardDownload(meetingId, whiteboardId),
                           {{u"format"_s, format}}, std::move(to));
}

Task<QByteArray> WhiteboardRepository::fetchPicture(QString meetingId, std::int64_t whiteboardId) {
  const kit::QueryItems query{{u"format"_s, u"png"_s}};
  const auto reply = co_await client_->get<QByteArray>(
      ApiEndpoints::whiteboardDownload(meetingId, whiteboardId), query);
  co_return reply.data;
}

const kit::Provider<std::shared_ptr<WhiteboardRepository>> whiteboardRepositoryProvider{
    "whiteboardRepository", [](kit::Ref ref) {
      return std::make_shared<WhiteboardRepository>(ref.read(core::apiClientProvider));
    }};

}  // namespace data
