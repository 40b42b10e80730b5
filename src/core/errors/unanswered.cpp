#include "core/errors/unanswered.h"

#include "core/errors/api_exception.h"
#include "core/errors/cause.h"

namespace core {

bool isRefusal(const std::exception_ptr& error) {
  const auto* answer = causeOf<ApiException>(error);
  return answer && answer->statusCode && *answer->statusCode < 500;
}

}  // namespace core
