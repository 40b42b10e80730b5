// Somebody in a meeting with a whiteboard. What he sends is read from the media client's calls; the
// service's copies of the boards are everybody's.
#pragma once

#include <QThreadPool>

#include "providers/realtime/websocket_provider.h"
#include "providers/whiteboard/whiteboard_controller.h"
#include "testing/meeting.h"

namespace whiteboard_test {

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;
using namespace providers;
using kit::Json;

// What the service has of the boards.
struct SavedBoards : std::map<QString, QByteArray> {
  QString open;  // the one with a live copy
  // How the service answers who wants one of a closed board: with its last state, or so.
  std::optional<core::HttpResponse> gone = fake_service::FakeSender::json(404, Json::object());
  bool areShown = true;   // as to members, also when they are closed
  bool areListed = true;  // which may take a while

  QList<whiteboard::WbOp> marks(const QString& board = u"b1"_s) const {
    const auto content = find(board);
    if (content == end()) return {};
    return whiteboard::WbBoard::fromJson(kit::parseJson(content->second).value()).ops();
  }
};

// Somebody's line to the service. What he says of a whiteboard stays here until a test has read it.
struct Line : providers::WebSocketNotifier {
  bool isUp = true;
  std::optional<WhiteboardSession> told;
  void comeUp() { setState(WebSocketState::connected()); }
  bool send(const Json& payload, const QString&) override {
    if (isUp && payload.contains("session")) told = WhiteboardSession::fromJson(payload["session"]);
    return isUp;
  }
};

class Person : public testing_kit::Meeting {
 public:
  using Storage = std::shared_ptr<services::StorageService>;

  Person(const QString& name, bool leads, std::shared_ptr<SavedBoards> boards,
         Storage storage = services::StorageService::inMemory())
      : Meeting({kit::overrideWith(services::storageServiceProvider,
                                   [storage](kit::Ref) { return storage; }),
                 kit::overrideWith(webSocketNotifierProvider,
                                   [](kit::Ref) -> std::shared_ptr<WebSocketNotifier> {
                                     return std::make_shared<Line>();
                                   })}),
        name(name),
        boards_(std::move(boards)) {
    token["participantId"] = name;
    token["host"] = leads;
    service->answer = [this, other = service->answer](const core::HttpRequest& call) {
      return call.path.contains(u"/whiteboards"_s) ? answerBoard(call) : other(call);
    };
    enter();
  }

  ~Person() override { service->answer = nullptr; }

  WhiteboardState state() const { return container.read(whiteboardNotifierProvider(u"m1"_s)); }
  QList<whiteboard::WbOp> drawing() const { return state().board->ops(); }

  void meet(const QString& other, bool leads) {
    client->room->join({.identity = other,
                        .name = other.toUpper(),
                        .metadata = leads ? uR"({"role":"host"})"_s : uR"({"role":"guest"})"_s});
  }
  void tell(const WhiteboardSession& session) {
    boards_->open = session.isOpen() ? session.boardUuid : QString();
    board->onSession(session);
  }
  void draw(QPointF from, int points = 3) {
    board->beginStroke(from);
    for (int i = 1; i < points; ++i) board->extendStroke(from + QPointF(0.002, 0.001) * i);
    board->endStroke();
  }

  void enter() {
    join();
    openPage();
  }
  void openPage() {
    open = container.keep(whiteboardNotifierProvider(u"m1"_s));
    board = container.holder(whiteboardNotifierProvider(u"m1"_s));
    finish();
  }
  void leave() {
    board.reset();
    open.cancel();
    session->disconnect().detach();
  }

  struct Packet {
    QString topic;
    QByteArray data;
  };
  QList<Packet> sent() {
    QList<Packet> packets;
    for (const auto& call : std::exchange(client->calls(), {}))
      if (call.startsWith(u"sendData "_s))
        packets += {call.section(u' ', 1, 1), call.section(u' ', 2).toUtf8()};
    return packets;
  }
  void hear(const QString& from, const Packet& packet) {
    client->room->send(from, packet.topic, packet.data);
  }

  // Lets everything end that was begun, also on other threads.
  void finish() {
    for (int i = 0; i < 4; ++i) {
      settle();
      QThreadPool::globalInstance()->waitForDone();
    }
    settle();
  }
  void passTime(kit::Duration time) {
    pass(time);
    finish();
  }

  using Meeting::client;
  using Meeting::clock;
  using Meeting::container;
  using Meeting::pass;
  using Meeting::service;
  const QString name;
  const std::shared_ptr<Line> line =
      std::static_pointer_cast<Line>(container.holder(webSocketNotifierProvider));
  bool serviceAnswers = true;
  int outage = 503;              // what one hears while it does not
  bool seesClosedBoards = true;  // as members do
  kit::Subscription open;
  std::shared_ptr<WhiteboardController> board;

 private:
  void TestBody() override {}

  core::HttpResponse answerBoard(const core::HttpRequest& call) {
    using fake_service::FakeSender;
    if (!serviceAnswers) return FakeSender::json(outage, Json::object());
    const auto board = call.path.section(u'/', 4, 4);
    if (board.isEmpty() || call.path.endsWith(u"/download"_s)) return answerSaved(board);
    if (call.path.endsWith(u"/live"_s)) {
      if (board != boards_->open && boards_->gone) return *boards_->gone;
      const auto saved = boards_->find(board);
      return FakeSender::json(
          200, saved == boards_->end() ? Json::object() : *kit::parseJson(saved->second));
    }
    (*boards_)[board] = std::get<core::FormData>(call.body).files.first().bytes;
    return FakeSender::json(200, Json::object());
  }

  // The list of all boards without an id, else one of them.
  core::HttpResponse answerSaved(const QString& id) const {
    using fake_service::FakeSender;
    if (!boards_->areShown || !seesClosedBoards) return FakeSender::json(403, Json::object());
    auto list = Json::array();
    for (const auto& [uuid, content] : boards_->areListed ? *boards_ : SavedBoards()) {
      list.push_back({{"id", list.size() + 1}, {"boardUuid", uuid}});
      if (id == QString::number(list.size()))
        return FakeSender::json(200, *kit::parseJson(content));
    }
    return FakeSender::json(200, {{"whiteboards", std::move(list)}});
  }

  std::shared_ptr<SavedBoards> boards_;
};

}  // namespace whiteboard_test
