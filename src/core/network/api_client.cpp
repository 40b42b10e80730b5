#include "core/network/api_client.h"

#include <QDeadlineTimer>
#include <QEventLoop>
#include <QTimer>

#include "core/network/auth_interceptor.h"
#include "core/network/logging_interceptor.h"
#include "core/network/network_sender.h"

using namespace Qt::StringLiterals;

namespace core {
namespace {

ApiException exceptionOf(const HttpFailure& failure) {
  return ApiException(textOf(failure.trouble));
}

ApiException unexpected() { return ApiException(textOf(Trouble::unexpected)); }

}  // namespace

ApiClient::ApiClient(kit::Ref ref)
    : session_(std::make_shared<AuthInterceptor>(
          ref, std::make_shared<LoggingInterceptor>(ref.read(networkSenderProvider)))),
      chain_(session_) {}

kit::Generation::Token ApiClient::session() const { return session_->session(); }

kit::Task<> ApiClient::renewSession() {
  const auto session = session_;
  try {
    co_await session->renew();
  } catch (const HttpFailure& failure) {
    throw exceptionOf(failure);
  }
}

void ApiClient::finishChanges(kit::Duration limit) {
  QEventLoop events;
  QDeadlineTimer end(limit);
  QTimer wake;
  wake.start(20);
  // What has just been closed takes its leave in the next turn.
  events.processEvents();
  while (changes_.use_count() > 1 && !end.hasExpired())
    events.processEvents(QEventLoop::WaitForMoreEvents);
}

kit::Task<> ApiClient::download(QString path, kit::QueryItems query, std::shared_ptr<Transfer> to) {
  HttpRequest request{"GET", std::move(path), std::move(query)};
  request.expectsFile = true;
  request.transfer = std::move(to);
  const HttpResponse answer = co_await perform(std::move(request));
  constexpr int stillPreparing = 202;
  if (answer.status == stillPreparing || answer.isPage()) throw unexpected();
}

kit::Task<HttpResponse> ApiClient::perform(HttpRequest request) {
  const auto chain = chain_;
  const auto change = request.method == "GET" ? nullptr : changes_;
  HttpResponse answer;
  try {
    answer = co_await chain->send(std::move(request));
  } catch (const HttpFailure& failure) {
    throw exceptionOf(failure);
  }
  // What is only asked for may well say of something else that it is none.
  if (change ? answer.isDone() : answer.status >= 200 && answer.status < 300) co_return answer;
  throw ApiException::fromAnswer(answer.status,
                                 answer.json().value_or(QString::fromUtf8(answer.body)));
}

kit::Json ApiClient::bodyAs(const HttpResponse& answer, kit::Json*) {
  auto json = answer.json();
  if (!json || (answer.isPage() && json->is_string())) throw unexpected();
  return *std::move(json);
}
QString ApiClient::bodyAs(const HttpResponse& answer, QString*) {
  if (answer.isPage()) throw unexpected();
  return QString::fromUtf8(answer.body);
}
QByteArray ApiClient::bodyAs(const HttpResponse& answer, QByteArray*) { return answer.body; }

std::shared_ptr<HttpSender> newNetworkSender(kit::Ref ref) {
  return std::make_shared<NetworkSender>(ref.read(kit::clockProvider));
}

const kit::Provider<std::shared_ptr<HttpSender>> networkSenderProvider{"networkSender",
                                                                       newNetworkSender};
const kit::Provider<std::shared_ptr<ApiClient>> apiClientProvider{
    "apiClient", [](kit::Ref ref) { return std::make_shared<ApiClient>(ref); }};

}  // namespace core
