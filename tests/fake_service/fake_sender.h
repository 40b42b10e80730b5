// Stands in for the network: the test answers every call itself.
//
//   auto service = std::make_shared<FakeSender>();
//   service->answer = [](const core::HttpRequest& call) { return FakeSender::json(200, {{"ok",
//   true}}); }; kit::Container container(FakeSender::overrides(service));
//   container.read(core::apiClientProvider)->get(…)      service->calls[0].path
#pragma once

#include "core/network/api_client.h"
#include "core/network/transfer.h"
#include "kit/tasks.h"
#include "storage/storage_service.h"

namespace fake_service {

class FakeSender final : public core::HttpSender {
 public:
  std::function<core::HttpResponse(const core::HttpRequest&)> answer;
  // When set, calls wait here before they are answered: all, or those whose path ends so.
  std::optional<kit::Completer<>> gate;
  QString gated;
  QList<core::HttpRequest> calls;

  kit::Task<core::HttpResponse> send(core::HttpRequest request) override {
    calls += request;
    const auto reply = answer;
    if (const auto closed = gate; closed && request.path.endsWith(gated)) co_await *closed;
    auto response = reply ? reply(request) : json(200, kit::Json::object());
    if (request.expectsFile && request.transfer && response.status == 200)
      request.transfer->take(std::exchange(response.body, {}), -1);
    co_return response;
  }

  int count(const QString& path) const {
    return static_cast<int>(std::count_if(calls.begin(), calls.end(),
                                          [&](const auto& call) { return call.path == path; }));
  }

  static core::HttpResponse json(int status, const kit::Json& body) {
    return {status,
            {{QStringLiteral("content-type"), QStringLiteral("application/json")}},
            kit::toJsonBytes(body)};
  }

  // For a container whose calls end here and whose storage is its own.
  static std::vector<kit::Override> overrides(const std::shared_ptr<FakeSender>& self) {
    return {
        kit::overrideWith(core::networkSenderProvider,
                          [self](kit::Ref) -> std::shared_ptr<core::HttpSender> { return self; }),
        kit::overrideWith(services::storageServiceProvider,
                          [](kit::Ref) { return services::StorageService::inMemory(); })};
  }
};

}  // namespace fake_service
