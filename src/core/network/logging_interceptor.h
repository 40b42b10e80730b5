// Writes every call and its answer to the log, without secrets, when the build says so.
#pragma once

#include "core/network/http.h"

namespace core {

class LoggingInterceptor final : public HttpSender,
                                 public std::enable_shared_from_this<LoggingInterceptor> {
 public:
  explicit LoggingInterceptor(std::shared_ptr<HttpSender> next) : next_(std::move(next)) {}

  kit::Task<HttpResponse> send(HttpRequest request) override;

 private:
  std::shared_ptr<HttpSender> next_;
};

}  // namespace core
