// The end of the chain: calls over the network.
#pragma once

#include <QNetworkAccessManager>

#include "core/network/http.h"
#include "kit/clock.h"

namespace core {

class NetworkSender final : public HttpSender, public std::enable_shared_from_this<NetworkSender> {
 public:
  // Gives up when nothing is heard for so long.
  explicit NetworkSender(std::shared_ptr<kit::Clock> clock,
                         kit::Duration longestSilence = std::chrono::seconds(30));

  // The path is joined to the service's address. A file on another server, to which the service
  // may send us, is fetched without the caller's headers.
  kit::Task<HttpResponse> send(HttpRequest request) override;

 private:
  kit::Task<HttpResponse> exchange(HttpRequest request, QUrl address);
  QNetworkReply* start(const HttpRequest& request, const QUrl& address);

  std::shared_ptr<kit::Clock> clock_;
  kit::Duration longestSilence_;
  // Long transfers must not take the few connections to the service from the short calls.
  QNetworkAccessManager calls_;
  QNetworkAccessManager files_;
};

}  // namespace core
