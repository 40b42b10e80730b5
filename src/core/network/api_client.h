// The one client of the meeting service's REST interface. Every failure is an ApiException.
//
//   const auto answer = co_await client->get(ApiEndpoints::meetingById(id));
//   answer.data                                     kit::Json
//   co_await client->post(path, Json{{"name", name}}, {}, {chatTokenHeader});
//   (co_await client->get<QByteArray>(path)).data   a file
#pragma once

#include "core/errors/api_exception.h"
#include "core/network/http.h"
#include "kit/state/basics.h"
#include "kit/worker.h"

namespace core {

class AuthInterceptor;

template <typename T>
struct Response {
  int status = 0;
  Headers headers;
  T data;
  qsizetype length = 0;  // of the body, as it came
};

// Whatever is made of an answer of this length. For a long one another thread does it: the window
// has to go on.
template <typename Work>
kit::Task<std::invoke_result_t<Work&>> workingOn(qsizetype length, Work work) {
  constexpr qsizetype longAnswer = 64 * 1024;
  if (length < longAnswer) co_return work();
  co_return co_await kit::inWorker(std::move(work));
}

class ApiClient {
 public:
  // The container's client speaks through the whole chain.
  explicit ApiClient(kit::Ref ref);
  explicit ApiClient(std::shared_ptr<HttpSender> chain) : chain_(std::move(chain)) {}

  // T is what the answer's body is wanted as: kit::Json, QString or QByteArray.
  template <typename T = kit::Json>
  kit::Task<Response<T>> get(QString path, kit::QueryItems query = {}, Headers headers = {}) {
    return call<T>({"GET", std::move(path), std::move(query), std::move(headers), {}});
  }
  template <typename T = kit::Json>
  kit::Task<Response<T>> post(QString path, Body data = {}, kit::QueryItems query = {},
                              Headers headers = {}, std::shared_ptr<Transfer> transfer = {}) {
    return call<T>({"POST", std::move(path), std::move(query), std::move(headers), std::move(data),
                    false, std::move(transfer)});
  }
  template <typename T = kit::Json>
  kit::Task<Response<T>> put(QString path, Body data, Headers headers = {}) {
    return call<T>({"PUT", std::move(path), {}, std::move(headers), std::move(data)});
  }
  // DELETE, which C++ keeps for itself.
  template <typename T = kit::Json>
  kit::Task<Response<T>> remove(QString path, Body data = {}, Headers headers = {}) {
    return call<T>({"DELETE", std::move(path), {}, std::move(headers), std::move(data)});
  }

  // Delivers events until all calls that change something are answered, or the time is over. For
  // the end of the program: what it still had to say would be lost with it.
  void finishChanges(kit::Duration limit = farewell);
  // What is tried again meanwhile gives up with it.
  static constexpr kit::Duration farewell = std::chrono::seconds(10);
  // Work that leads to such a call keeps this, and is waited for as well.
  std::shared_ptr<void> changing() const { return changes_; }

  // Brings a file that may be longer than memory.
  kit::Task<> download(QString path, kit::QueryItems query, std::shared_ptr<Transfer> to);

  // Work of several calls tells by this whether they all still speak for the same user.
  kit::Generation::Token session() const;

  // Gets new tokens for the signed-in user; joins a renewal that is under way.
  kit::Task<> renewSession();

 private:
  template <typename T>
  kit::Task<Response<T>> call(HttpRequest request) {
    request.expectsFile = std::is_same_v<T, QByteArray>;
    HttpResponse answer = co_await perform(std::move(request));
    const auto length = answer.body.size();
    T data =
        co_await workingOn(length, [&answer] { return bodyAs(answer, static_cast<T*>(nullptr)); });
    co_return Response<T>{answer.status, std::move(answer.headers), std::move(data), length};
  }
  // Any answer but a success is thrown.
  kit::Task<HttpResponse> perform(HttpRequest request);

  static kit::Json bodyAs(const HttpResponse& answer, kit::Json*);
  static QString bodyAs(const HttpResponse& answer, QString*);
  static QByteArray bodyAs(const HttpResponse& answer, QByteArray*);

  // Copies are held by the calls under way.
  std::shared_ptr<void> changes_ = std::make_shared<char>();
  std::shared_ptr<AuthInterceptor> session_;
  std::shared_ptr<HttpSender> chain_;
};

std::shared_ptr<HttpSender> newNetworkSender(kit::Ref ref);

// The end of the chain; tests put a service of their own in its place.
extern const kit::Provider<std::shared_ptr<HttpSender>> networkSenderProvider;

extern const kit::Provider<std::shared_ptr<ApiClient>> apiClientProvider;

}  // namespace core
