// The end of the chain: calls over the network.
#pragma once

#include <QNetworkAccessManager>

#include "core/network/http.h"
#include "kit/clock.h"
#include "kit/places.h"

namespace core {

class NetworkSender final : public HttpSender, public std::enable_shared_from_this<NetworkSender> {
 public:
  // Gives up when nothing is heard for so long, when nothing more can be sent, or when an answer
  // drips in for several times as long.
  explicit NetworkSender(std::shared_ptr<kit::Clock> clock,
                         kit::Duration longestSilence = std::chrono::seconds(30));

  // The path is joined to the service's address. A file on another server, to which the service
  // may send us, is fetched without the caller's headers.
  kit::Task<HttpResponse> send(HttpRequest request) override;

 private:
  // As many calls at a time as the manager has connections to one server.
  struct Channel : QObject {
    QNetworkAccessManager manager;
    kit::Places places{6};
  };
  struct Line {
    std::shared_ptr<Channel> channel;
    kit::Instant lastUse;
  };
  kit::Task<HttpResponse> exchange(std::shared_ptr<Channel> channel, HttpRequest request,
                                   QUrl address);
  std::shared_ptr<Channel> channelFor(const HttpRequest& request);
  QNetworkReply* start(QNetworkAccessManager& manager, const HttpRequest& request,
                       const QUrl& address);

  std::shared_ptr<kit::Clock> clock_;
  kit::Duration longestSilence_;
  Line calls_, files_, changes_;
};

}  // namespace core
