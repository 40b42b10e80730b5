#include <QNetworkProxy>
#include <QTemporaryDir>

#include "config/env_config.h"
#include "core/network/logging_interceptor.h"
#include "core/network/network_sender.h"
#include "core/network/transfer.h"
#include "fake_service/fake_sender.h"
#include "fake_service/http_server.h"
#include "testing/testing.h"

using namespace core;
using namespace fake_service;
using namespace testing_kit;
using namespace std::chrono_literals;
using namespace Qt::StringLiterals;
using kit::Json;

namespace {

class OverTheNetwork : public testing::Test {
 protected:
  OverTheNetwork() { setAddress(server.address() + u"/api"_s); }
  ~OverTheNetwork() override { config::EnvConfig::replaceCurrent(before); }

  static void setAddress(const QString& address, bool logs = false) {
    auto environment = config::EnvConfig::current();
    environment.apiBaseUrl = address;
    environment.enableNetworkLogs = logs;
    config::EnvConfig::replaceCurrent(environment);
  }

  ApiException failureOf(kit::Task<Response<Json>> call) {
    try {
      await(std::move(call));
    } catch (const ApiException& error) {
      return error;
    }
    return ApiException(u"no failure"_s);
  }

  const config::EnvConfig before = config::EnvConfig::current();
  HttpServer server;
  std::shared_ptr<kit::ManualClock> clock = std::make_shared<kit::ManualClock>();
  ApiClient client{std::make_shared<LoggingInterceptor>(std::make_shared<NetworkSender>(clock))};
};

TEST_F(OverTheNetwork, ACallArrivesAsItWasMeant) {
  server.answer = [](const ServerCall&) { return ServerAnswer{201, R"({"id": 7})"}; };
  const auto answer =
      await(client.post(u"/meetings/a%2Fb/ring"_s, Json{{"all", true}}, {{u"q"_s, u"a&b c+d"_s}},
                        {{u"X-Chat-Token"_s, u"t\r\nX: y"_s}}));
  EXPECT_EQ(answer.status, 201);
  EXPECT_EQ(answer.data["id"], 7);
  const auto& call = server.calls.at(0);
  EXPECT_EQ(call.method, "POST");
  EXPECT_EQ(call.target, "/api/meetings/a%2Fb/ring?q=a%26b%20c%2Bd");
  EXPECT_EQ(call.body, R"({"all":true})");
  EXPECT_EQ(call.headers["content-type"], "application/json");
  EXPECT_EQ(call.headers["x-chat-token"], "tX: y");
  await(client.remove(u"/users/me"_s));
  EXPECT_EQ(server.calls.at(1).method, "DELETE");
}

TEST_F(OverTheNetwork, AFormCarriesFilesAndFields) {
  await(client.post(u"/upload"_s, FormData{{{u"title"_s, u"é"_s}},
                                           {{u"file"_s, u"a\"b.png"_s, u"image/png"_s, "PNG"}}}));
  const auto& call = server.calls.at(0);
  EXPECT_TRUE(call.headers["content-type"].startsWith("multipart/form-data; boundary="));
  EXPECT_TRUE(call.body.contains("name=\"title\"\r\n\r\né\r\n")) << call.body.toStdString();
  EXPECT_TRUE(call.body.contains("name=\"file\"; filename=\"a%22b.png\""));
  EXPECT_TRUE(call.body.contains("\r\n\r\nPNG\r\n"));
}

// A long one does not pass through the memory: it is read as fast as it leaves.
TEST_F(OverTheNetwork, AFileIsReadWhileItIsSent) {
  const QTemporaryDir folder;
  QFile file(folder.filePath(u"film.mov"_s));
  ASSERT_TRUE(file.open(QIODevice::WriteOnly));
  QByteArray content;
  for (int i = 0; i < 500'000; ++i) content += QByteArray::number(i) + '\n';
  file.write(content);
  file.close();
  const auto form = [&] {
    return FormData{{}, {{u"file"_s, u"film.mov"_s, u"video/quicktime"_s, {}, file.fileName()}}};
  };
  await(client.post(u"/upload"_s, form()));
  const auto& call = server.calls.at(0);
  EXPECT_TRUE(call.body.contains("\r\n\r\n" + content + "\r\n--"));
  EXPECT_EQ(call.headers["content-length"].toLongLong(), call.body.size());

  // It becomes shorter on its way, and is gone before the next one.
  auto upload = client.post(u"/upload"_s, form());
  file.resize(1000);
  EXPECT_NE(failureOf(std::move(upload)).message(), u"no failure"_s);
  file.remove();
  EXPECT_NE(failureOf(client.post(u"/upload"_s, form())).message(), u"no failure"_s);
  EXPECT_EQ(server.calls.size(), 1);
}

TEST_F(OverTheNetwork, EveryBadAnswerIsAnExceptionWithAText) {
  struct Case {
    ServerAnswer answer;
    QString message;
    std::optional<int> status;
  };
  const QByteArray page = "<html><body>Bad gateway</body></html>";
  const Case cases[] = {
      {{502, page, "text/html"}, u"An error occurred"_s, 502},
      {{401, R"({"message": "Wrong password"})", "application/json", {"WWW-Authenticate: Bearer"}},
       u"Wrong password"_s,
       401},
      {{401, R"({"message": "Wrong password"})"}, u"Wrong password"_s, 401},
      {{200, page, "text/html"}, u"An unexpected error occurred"_s, std::nullopt},
      {{200, R"({"a": )"}, u"An unexpected error occurred"_s, std::nullopt},
      {{200, R"({"a": 1234567})", "application/json", {}, 5},
       u"No internet connection"_s,
       std::nullopt},
      {{200, R"({"a": 1})", "application/json", {"Content-Encoding: gzip"}},
       u"An unexpected error occurred"_s,
       std::nullopt},
      {{302, "", "", {"Location: file:///etc/passwd"}},
       u"The service sent the call astray"_s,
       std::nullopt},
  };
  for (const auto& row : cases) {
    server.answer = [&](const ServerCall&) { return row.answer; };
    const auto failure = failureOf(client.get(u"/x"_s));
    EXPECT_EQ(failure.message(), row.message);
    EXPECT_EQ(failure.statusCode, row.status);
  }
  EXPECT_EQ(failureOf([&] {
              server.answer = [](const ServerCall&) {
                return ServerAnswer{200, QByteArray(65 * 1024 * 1024, ' ')};
              };
              return client.get(u"/huge"_s);
            }())
                .message(),
            u"The service's answer is too long"_s);
  server.answer = [&](const ServerCall&) { return ServerAnswer{200, page, "text/html"}; };
  EXPECT_THROW(await(client.post<QString>(u"/meetings/1/admit"_s)), ApiException);
}

TEST_F(OverTheNetwork, WhatChangesSomethingIsSentOnce) {
  bool alive = true;
  server.answer = [&](const ServerCall&) {
    return alive ? ServerAnswer{200, "{}"} : ServerAnswer{.hangUp = true};
  };
  const Body bodies[] = {{}, Json{{"code", "123456"}}, FormData{{{u"a"_s, u"b"_s}}}};
  for (const auto& body : bodies) {
    alive = true;
    await(client.post(u"/warm-up"_s, body));
    alive = false;
    server.calls.clear();
    EXPECT_EQ(failureOf(client.post(u"/meetings"_s, body)).message(), u"No internet connection"_s);
    EXPECT_EQ(server.calls.size(), 1);
  }
}

TEST_F(OverTheNetwork, TheProgramsLastWordsArriveBeforeItEnds) {
  auto change = client.post(u"/local-recording/stop"_s);
  client.finishChanges(10s);
  EXPECT_TRUE(change.done());
  // Pages say what they have to say in the turn after they are closed.
  kit::postNextTurn([&] { change = client.post(u"/waiting-room/leave"_s); });
  const auto before = server.calls.size();
  client.finishChanges(10s);
  EXPECT_EQ(server.calls.size(), before + 1);

  server.answer = [](const ServerCall&) { return ServerAnswer{.silent = true}; };
  client.get(u"/slow"_s).detach();
  client.finishChanges(24h);
  change = client.post(u"/x"_s);
  client.finishChanges(50ms);
  EXPECT_FALSE(change.done()) << "a silent service does not hold it up";
}

// Changes cannot be tried again, and after a sleep nobody may answer there at all.
TEST_F(OverTheNetwork, AConnectionThatMayHaveDiedIsNotUsed) {
  for (const bool isChange : {true, false}) {
    const auto call = [&] { return isChange ? client.post(u"/x"_s) : client.get(u"/x"_s); };
    await(call());
    const auto before = server.connections;
    await(call());
    EXPECT_EQ(server.connections, before);
    clock->sleep(isChange ? 3s : 100s);
    await(call());
    EXPECT_EQ(server.connections, before + 1);
  }
}

TEST_F(OverTheNetwork, TheFarewellToAnIdleConnectionAnswersNoCall) {
  const Body form = FormData{{{u"a"_s, u"b"_s}}};
  for (int i = 0; i < 10; ++i) {
    std::vector<kit::Task<Response<Json>>> calls;
    for (int one = 0; one < 3; ++one) calls.push_back(client.get(u"/meetings"_s));
    calls.push_back(client.post(u"/files"_s, form));
    for (auto& call : calls) EXPECT_EQ(await(std::move(call)).status, 200) << "round " << i;
    server.sayFarewell();
    deliverEvents();
    clock->advance(1min);
  }
}

TEST_F(OverTheNetwork, WaitingForAFreeConnectionIsNotSilence) {
  bool silent = true;
  server.answer = [&](const ServerCall&) {
    return silent ? ServerAnswer{.silent = true} : ServerAnswer{200, "{}"};
  };
  std::vector<kit::Task<Response<Json>>> stuck;
  for (int i = 0; i < 6; ++i) stuck.push_back(client.get(u"/slow"_s));
  auto last = client.get(u"/quick"_s);
  ASSERT_TRUE(waitUntil([&] { return server.calls.size() == 6; }));
  deliverEvents();
  silent = false;
  clock->advance(31s);
  for (auto& call : stuck) EXPECT_NE(failureOf(std::move(call)).message(), u"no failure"_s);
  EXPECT_EQ(await(std::move(last)).status, 200);
}

TEST_F(OverTheNetwork, SilenceEndsAfterHalfAMinute) {
  server.answer = [](const ServerCall&) { return ServerAnswer{.silent = true}; };
  auto call = client.get(u"/x"_s);
  ASSERT_TRUE(waitUntil([&] { return !server.calls.isEmpty(); }));
  clock->advance(29s);
  EXPECT_FALSE(call.done());
  clock->advance(2s);
  EXPECT_EQ(failureOf(std::move(call)).message(),
            u"Connection timeout. Please check your internet connection."_s);
}

TEST_F(OverTheNetwork, AnUploadThatGetsNowhereEndsToo) {
  QTcpServer deaf;
  deaf.listen(QHostAddress::LocalHost);
  QTcpSocket* listener = nullptr;
  QObject::connect(&deaf, &QTcpServer::newConnection, &deaf, [&] {
    listener = deaf.nextPendingConnection();
    listener->setReadBufferSize(1);
  });
  setAddress(u"http://127.0.0.1:%1/api"_s.arg(deaf.serverPort()));
  auto upload = client.post(
      u"/upload"_s, FormData{{}, {{u"file"_s, u"a"_s, u"b/c"_s, QByteArray(40'000'000, ' ')}}});
  ASSERT_TRUE(waitUntil([&] { return listener && listener->bytesAvailable() > 0; }));
  for (int i = 0; i < 20 && !upload.done(); ++i) {
    rest();
    clock->advance(20s);
  }
  ASSERT_TRUE(upload.done());
  EXPECT_EQ(failureOf(std::move(upload)).message(),
            u"Connection timeout. Please check your internet connection."_s);
}

TEST_F(OverTheNetwork, ALongFileMayBeStoredBeforeTheAnswer) {
  server.answer = [](const ServerCall&) { return ServerAnswer{.silent = true}; };
  auto upload = client.post(
      u"/upload"_s, FormData{{}, {{u"file"_s, u"a"_s, u"b/c"_s, QByteArray(40'000'000, ' ')}}});
  ASSERT_TRUE(waitUntil([&] { return !server.calls.isEmpty(); }));
  rest();
  clock->advance(60s);
  EXPECT_FALSE(upload.done());
  clock->advance(10s);
  EXPECT_NE(failureOf(std::move(upload)).message(), u"no failure"_s);
}

TEST_F(OverTheNetwork, AnAnswerThatDripsInEndsToo) {
  server.answer = [](const ServerCall&) {
    return ServerAnswer{.body = QByteArray(1000, ' '), .drips = true};
  };
  auto call = client.get(u"/x"_s);
  ASSERT_TRUE(waitUntil([&] { return !server.calls.isEmpty(); }));
  for (int i = 0; i < 10 && !call.done(); ++i) {
    server.drip();
    waitUntil([&] { return call.done(); }, 20ms);
    clock->advance(20s);
    deliverEvents();
  }
  ASSERT_TRUE(call.done());
  EXPECT_EQ(failureOf(std::move(call)).message(),
            u"Connection timeout. Please check your internet connection."_s);
}

TEST_F(OverTheNetwork, ALongFileMayTakeItsTime) {
  struct Counted final : Transfer {
    void take(const QByteArray& piece, qint64 whole) override {
      received += piece.size();
      size = whole;
    }
    qint64 received = 0, size = 0;
  };
  constexpr qint64 piece = 200'000, pieces = 20;
  server.answer = [](const ServerCall&) {
    return ServerAnswer{.body = QByteArray(piece * pieces, ' '), .drips = true};
  };
  const auto file = std::make_shared<Counted>();
  auto call = client.download(u"/film"_s, {}, file);
  ASSERT_TRUE(waitUntil([&] { return !server.calls.isEmpty(); }));
  for (int i = 1; i <= pieces; ++i) {
    clock->advance(20s);
    server.drip(piece);
    ASSERT_TRUE(waitUntil([&] { return file->received == i * piece || call.done(); }));
  }
  EXPECT_NO_THROW(await(std::move(call)));
  EXPECT_EQ(file->received, file->size);
}

TEST_F(OverTheNetwork, NobodyThere) {
  setAddress(u"http://127.0.0.1:1/api"_s);
  EXPECT_EQ(failureOf(client.get(u"/x"_s)).message(), u"No internet connection"_s);
}

TEST_F(OverTheNetwork, AProxyLetsThroughWhoHasItsPasswordAndIsNamedToOthers) {
  server.answer = [](const ServerCall& call) {
    if (call.headers["proxy-authorization"] == "Basic " + QByteArray("ana:s:1").toBase64())
      return ServerAnswer{200, "[]"};
    return ServerAnswer{.status = 407, .headers = {"Proxy-Authenticate: Basic realm=\"out\""}};
  };
  const QUrl address(server.address());
  QNetworkProxy proxy(QNetworkProxy::HttpProxy, address.host(),
                      static_cast<quint16>(address.port()));
  QNetworkProxy::setApplicationProxy(proxy);
  setAddress(u"http://service.test/api"_s);
  EXPECT_EQ(failureOf(client.get(u"/x"_s)).message(), u"The network's proxy asks for a password"_s);
  proxy.setUser(u"ana"_s);
  proxy.setPassword(u"s:1"_s);
  QNetworkProxy::setApplicationProxy(proxy);
  EXPECT_EQ(await(client.get(u"/x"_s)).status, 200);
  QNetworkProxy::setApplicationProxy(QNetworkProxy::NoProxy);
}

TEST_F(OverTheNetwork, AFileElsewhereIsFetchedWithoutTheToken) {
  HttpServer elsewhere;
  elsewhere.answer = [](const ServerCall&) { return ServerAnswer{200, "MP4", "video/mp4"}; };
  server.answer = [&](const ServerCall&) {
    return ServerAnswer{302, "", "", {"Location: " + elsewhere.address().toUtf8() + "/file?sig=1"}};
  };
  const auto file =
      await(client.get<QByteArray>(u"/x"_s, {}, {{u"Authorization"_s, u"Bearer t"_s}}));
  EXPECT_EQ(file.data, "MP4");
  EXPECT_EQ(server.calls.at(0).headers["authorization"], "Bearer t");
  EXPECT_EQ(elsewhere.calls.at(0).target, "/file?sig=1");
  EXPECT_FALSE(elsewhere.calls.at(0).headers.contains("authorization"));
}

TEST_F(OverTheNetwork, TheLogKnowsNoSecrets) {
  setAddress(server.address(), true);
  server.answer = [](const ServerCall&) {
    return ServerAnswer{200, R"({"data": [{"refreshToken": "secret-1"}], "name": "Ada"})"};
  };
  LogLines log;
  await(client.post(u"/sso/consume"_s,
                    Json{{"ticket", "secret-2"},
                         {"deep", {{"newPassword", "secret-3"}}},
                         {"note", std::string(2500, 'n')}},
                    {{u"token"_s, u"secret-4"_s}},
                    {{u"Authorization"_s, u"secret-5"_s}, {u"X-Chat-Token"_s, u"secret-6"_s}}));
  const QString all = log.lines.join(u'\n');
  EXPECT_TRUE(all.contains(u"REQUEST[POST]"_s) && all.contains(u"RESPONSE[200]"_s));
  EXPECT_TRUE(all.contains(u"Ada"_s) && all.contains(u"...<truncated "_s));
  EXPECT_FALSE(all.contains(u"secret-"_s)) << all.toStdString();
  setAddress(server.address(), false);
  log.lines.clear();
  await(client.get(u"/x"_s));
  EXPECT_TRUE(log.lines.isEmpty());
}

}  // namespace
