#include "testing/network.h"

#include <dlfcn.h>
#include <netdb.h>
#include <sys/socket.h>
#include <unistd.h>
#include <cstring>

#include <QNetworkProxyFactory>
#include <QSslConfiguration>
#include <QSslKey>
#include <QSslServer>
#include <QTcpSocket>

using namespace Qt::StringLiterals;

namespace {

constexpr auto deafName = "deaf.test";

using Lookup = int(const char*, const char*, const addrinfo*, addrinfo**);

}  // namespace

// In place of the system's, also for libraries.
extern "C" int getaddrinfo(const char* name, const char* service, const addrinfo* hints,
                           addrinfo** result) {
  static auto* const system = reinterpret_cast<Lookup*>(dlsym(RTLD_NEXT, "getaddrinfo"));
  if (!name || std::strcmp(name, deafName) != 0) return system(name, service, hints, result);
  *result = nullptr;
  addrinfo** end = result;
  for (const auto* const address : {"::1", "127.0.0.1"}) {
    addrinfo* found = nullptr;
    if (system(address, service, hints, &found) != 0) continue;
    *end = found;
    while (*end) end = &(*end)->ai_next;
  }
  return *result ? 0 : EAI_NONAME;
}

namespace testing_kit {

// The system does not even answer at a port whose queue of strangers is full.
DeafAddress::DeafAddress(quint16 port) {
  sockaddr_in6 address{};
  address.sin6_family = AF_INET6;
  address.sin6_port = htons(port);
  address.sin6_addr = in6addr_loopback;
  auto* const raw = reinterpret_cast<sockaddr*>(&address);
  const int server = socket(AF_INET6, SOCK_STREAM | SOCK_CLOEXEC, 0);
  if (server < 0 || bind(server, raw, sizeof address) != 0 || listen(server, 0) != 0) {
    if (server >= 0) close(server);
    return;
  }
  sockets_ += server;
  for (int i = 0; i < 3; ++i) {
    sockets_ += socket(AF_INET6, SOCK_STREAM | SOCK_CLOEXEC | SOCK_NONBLOCK, 0);
    connect(sockets_.last(), raw, sizeof address);
  }
}

DeafAddress::~DeafAddress() {
  for (const int one : sockets_) close(one);
}

QString DeafAddress::name() { return QString::fromLatin1(deafName); }

namespace {

class Settings final : public QNetworkProxyFactory {
 public:
  explicit Settings(quint16 port) : proxy_(QNetworkProxy::HttpProxy, u"127.0.0.1"_s, port) {}
  // As on a desktop, WebSockets are not thought of.
  QList<QNetworkProxy> queryProxy(const QNetworkProxyQuery& query) override {
    const bool isWeb = query.url().scheme().startsWith(u"http");
    return {isWeb ? proxy_ : QNetworkProxy(QNetworkProxy::NoProxy)};
  }

 private:
  QNetworkProxy proxy_;
};

void pump(QTcpSocket* from, QTcpSocket* to) {
  QObject::connect(from, &QTcpSocket::readyRead, to, [=] { to->write(from->readAll()); });
  QObject::connect(from, &QTcpSocket::disconnected, to, &QTcpSocket::disconnectFromHost);
}

}  // namespace

OnlyWayOut::OnlyWayOut() {
  server_.listen(QHostAddress::LocalHost);
  QObject::connect(&server_, &QTcpServer::newConnection, &server_, [this] {
    while (auto* const client = server_.nextPendingConnection()) serve(client);
  });
  QNetworkProxyFactory::setApplicationProxyFactory(new Settings(server_.serverPort()));
}

OnlyWayOut::~OnlyWayOut() { QNetworkProxyFactory::setApplicationProxyFactory(nullptr); }

void OnlyWayOut::serve(QTcpSocket* client) {
  QObject::connect(client, &QTcpSocket::readyRead, client, [this, client] {
    if (!client->peek(8192).contains("\r\n\r\n")) return;
    const QString target = QString::fromLatin1(client->readAll().split(' ').value(1));
    asked += target;
    client->disconnect(SIGNAL(readyRead()));
    auto* const server = new QTcpSocket(client);
    server->setProxy(QNetworkProxy::NoProxy);
    QObject::connect(server, &QTcpSocket::connected, client, [client, server] {
      client->write("HTTP/1.1 200 Connection established\r\n\r\n");
      pump(client, server);
      pump(server, client);
    });
    server->connectToHost(QHostAddress::LocalHost, target.section(u':', -1).toUShort());
  });
}

namespace {

std::unique_ptr<QTcpServer> secureServer() {
  const QSslKey key(
      QByteArray::fromBase64("MHcCAQEEIDuXsQFe4v66WYWgaWVhW7tHT2Df+Ea/AiC/A05hq5UxoAoGCCqGSM49AwEHo"
                             "UQDQgAEE2RGTbRuBFvRb1i6H8C+0sHlGSJyPkk0FYBSGHdo9/oNbFcIUljA1w1dpkK6Ao"
                             "u3VCkMMaQ+Y0PihHp+WP2uew=="),
      QSsl::Ec, QSsl::Der);
  auto configuration = QSslConfiguration::defaultConfiguration();
  configuration.setPrivateKey(key);
  configuration.setLocalCertificate(Gate::certificate());
  auto server = std::make_unique<QSslServer>();
  server->setSslConfiguration(configuration);
  return server;
}

}  // namespace

QSslCertificate Gate::certificate() {
  return QSslCertificate(
      QByteArray::fromBase64("MIIBTjCB9aADAgECAgEBMAoGCCqGSM49BAMCMA8xDTALBgNVBAMMBHRlc3QwIBcNMjAwM"
                             "TAxMDAwMDAwWhgPMjEyMDAxMDEwMDAwMDBaMA8xDTALBgNVBAMMBHRlc3QwWTATBgcqhk"
                             "jOPQIBBggqhkjOPQMBBwNCAAQTZEZNtG4EW9FvWLofwL7SweUZInI+STQVgFIYd2j3+g1"
                             "sVwhSWMDXDV2mQroCi7dUKQwxpD5jQ+KEen5Y/a57o0AwPjAPBgNVHREECDAGhwR/AAAB"
                             "MAwGA1UdEwQFMAMBAf8wHQYDVR0OBBYEFKR2+2Xx86ggZ3QP+3duhKod3wEIMAoGCCqGS"
                             "M49BAMCA0gAMEUCIDNgoiKOoLSijtWiC5vFdXLOI01vOIifaC0eR3euBnGbAiEAg7pvtU"
                             "LBrrrKBZWUJOmUFoNjYYoDYwKTVMweZAjhz6I="),
      QSsl::Der);
}

Gate::Gate(quint16 port, bool isSecure)
    : server_(isSecure ? secureServer() : std::make_unique<QTcpServer>()) {
  open();
  port_ = server_->serverPort();
  QObject::connect(server_.get(), &QTcpServer::pendingConnectionAvailable, server_.get(),
                   [=, this] {
                     while (auto* const client = server_->nextPendingConnection()) {
                       auto* const server = new QTcpSocket(client);
                       server->setProxy(QNetworkProxy::NoProxy);
                       server->connectToHost(QHostAddress::LocalHost, port);
                       pump(client, server);
                       pump(server, client);
                     }
                   });
}

void Gate::close() {
  server_->close();
  for (auto* const one : server_->findChildren<QTcpSocket*>(Qt::FindDirectChildrenOnly))
    one->abort();
}

void Gate::open() { server_->listen(QHostAddress::LocalHost, port_); }

}  // namespace testing_kit
